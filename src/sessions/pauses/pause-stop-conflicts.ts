/*
 * Decides whether a pause stands in the way of a stop, or a stop in the way of a pause, and words
 * the refusal. The two checks are pure: they take states already read from the session and its
 * requests, and return the key of a message, or null when nothing is in the way. The key becomes
 * text only in conflictText, so a caller can keep it and choose the language later. Texts are
 * given in the order French, English, Arabic, Russian, Spanish.
 */
import { fiveLangs, textPicker } from '../../l10n/langue';

/** A session is paused or stopped, never both: what stands in the way of the other. */
const PAUSE_STOP_CONFLICT_TEXTS = {
  pause_en_attente: fiveLangs(
    "Vous avez déjà une demande de pause en attente pour cette session. Annulez-la d'abord (« Annuler ma demande ») avant de demander un arrêt.",
    'You already have a pause request pending for this session. Cancel it first (“Cancel my request”) before asking for a stop.',
    'لديك بالفعل طلب إيقاف مؤقت قيد الانتظار لهذه الجلسة. ألغِه أولًا («إلغاء طلبي») قبل أن تطلب الإنهاء.',
    'По этой сессии уже ожидает рассмотрения запрос на паузу. Сначала отмените его («Отменить мой запрос»), а затем запросите остановку.',
    'Ya tienes una solicitud de pausa pendiente para esta sesión. Cancélala primero («Cancelar mi solicitud») antes de solicitar la baja.',
  ),
  pause_acceptee: fiveLangs(
    "Une pause a été acceptée pour cette session : vous ne pouvez pas demander un arrêt en même temps. Annulez d'abord votre pause (« Reprendre la même session », ou contactez le bureau si elle n'a pas encore commencé), puis demandez l'arrêt.",
    'A pause has been accepted for this session: you cannot ask for a stop at the same time. Cancel your pause first (“Resume the same session”, or contact the office if it has not started yet), then ask for the stop.',
    'قُبل إيقاف مؤقت لهذه الجلسة: لا يمكنك طلب الإنهاء في الوقت نفسه. ألغِ الإيقاف المؤقت أولًا («استئناف الجلسة نفسها»، أو تواصل مع المكتب إن لم يبدأ بعد)، ثم اطلب الإنهاء.',
    'Для этой сессии принята пауза: одновременно запросить остановку нельзя. Сначала отмените паузу («Возобновить ту же сессию» или свяжитесь с офисом, если она ещё не началась), а затем запросите остановку.',
    'Se ha aceptado una pausa para esta sesión: no puedes solicitar la baja al mismo tiempo. Anula primero la pausa («Reanudar la misma sesión», o contacta con la secretaría si aún no ha empezado) y después solicita la baja.',
  ),
  arret_en_attente: fiveLangs(
    "Vous avez déjà une demande d'arrêt en attente pour cette session. Annulez-la d'abord (« Annuler ma demande ») avant de demander une pause.",
    'You already have a stop request pending for this session. Cancel it first (“Cancel my request”) before asking for a pause.',
    'لديك بالفعل طلب إنهاء قيد الانتظار لهذه الجلسة. ألغِه أولًا («إلغاء طلبي») قبل أن تطلب إيقافًا مؤقتًا.',
    'По этой сессии уже ожидает рассмотрения запрос на остановку. Сначала отмените его («Отменить мой запрос»), а затем запросите паузу.',
    'Ya tienes una solicitud de baja pendiente para esta sesión. Cancélala primero («Cancelar mi solicitud») antes de solicitar una pausa.',
  ),
  arret_accepte: fiveLangs(
    "Un arrêt a été accepté pour cette session : vous ne pouvez pas demander une pause en même temps. Annulez d'abord votre arrêt (« Annuler l'arrêt : continuer mes cours »), puis demandez la pause.",
    'A stop has been accepted for this session: you cannot ask for a pause at the same time. Cancel your stop first (“Cancel the stop: keep my lessons”), then ask for the pause.',
    'قُبل إنهاء هذه الجلسة: لا يمكنك طلب إيقاف مؤقت في الوقت نفسه. ألغِ الإنهاء أولًا («إلغاء الإنهاء: مواصلة حصصي»)، ثم اطلب الإيقاف المؤقت.',
    'Для этой сессии принята остановка: одновременно запросить паузу нельзя. Сначала отмените остановку («Отменить остановку: продолжить занятия»), а затем запросите паузу.',
    'Se ha aceptado la baja de esta sesión: no puedes solicitar una pausa al mismo tiempo. Anula primero la baja («Anular la baja: seguir con mis clases») y después solicita la pausa.',
  ),
};
/**
 * Taken from the keys of the texts, so a check can't return a conflict that has no message.
 */
export type PauseStopConflict = keyof typeof PAUSE_STOP_CONFLICT_TEXTS;

/**
 * Without a language the message is French.
 */
export function conflictText(conflict: PauseStopConflict, lang = 'fr'): string {
  // Only the first two letters count, so a full tag such as "fr-FR" is read as "fr".
  return textPicker(PAUSE_STOP_CONFLICT_TEXTS[conflict], lang.slice(0, 2));
}

/** `pause`: the state of the session's open pause request, if it has one. */
export function stopBlockedByPause(pause: string | null | undefined): PauseStopConflict | null {
  // Kept apart from the accepted states because the way out differs: a pending request can be
  // withdrawn by the user, an accepted pause has to be resumed or settled with the office.
  if (pause === 'pending') return 'pause_en_attente';
  // Together with pending these are the open states listed in pause-service.ts. A new open state
  // has to be added here as well, or it would give null and let a stop through. A closed one such
  // as cancelled gives null, as does no pause at all.
  return pause === 'approved' || pause === 'active' || pause === 'resume_pending' ? 'pause_acceptee' : null;
}

interface Arret {
  /** The state of the session's latest stop request, if it has one. */
  dernierArret: string | null | undefined;
  /** The session's `auto_renew`. */
  renouvellementActif: boolean | null | undefined;
  /** The session's `stop_after_renewal`: the office has accepted a stop that waits for one more renewal. */
  apresRenouvellement: boolean | null | undefined;
}

/** An accepted stop is over once the renewal is on again. */
export function pauseBlockedByStop(arret: Arret): PauseStopConflict | null {
  const { dernierArret, renouvellementActif, apresRenouvellement } = arret;
  // Asked first, so a new request that still waits is named even when an earlier stop was
  // accepted: it can be withdrawn at once.
  if (dernierArret === 'pending') return 'arret_en_attente';
  // Needs no look at the latest request or at auto_renew: a stop that waits for one more renewal
  // blocks while the session still renews.
  if (apresRenouvellement) return 'arret_accepte';
  // Approved with auto_renew false blocks; approved with auto_renew true doesn't, as the session
  // renews again. Null or undefined counts as renewing, just as fetchPauseOrStop reads it.
  return dernierArret === 'approved' && renouvellementActif === false ? 'arret_accepte' : null;
}
