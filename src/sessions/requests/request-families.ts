/*
 * Defines the families of requests that a student can make, with their texts in five languages,
 * and the helpers that reduce requests to states and counters. A status word from a table is first
 * turned into one of four states; the counters then work on those states alone. The counting
 * helper does not sort, so its caller must pass the newest request first.
 */
import { CalendarClock, CalendarX, CirclePause, CircleStop, CreditCard, type LucideIcon } from 'lucide-react';
import { fiveLangs, type FiveLangLabel } from '../../l10n/langue';

/**
 * The compiler does not demand an entry in `REQUEST_FAMILIES` for each key. A request whose family
 * has no entry there would show on no card of the page.
 */
export type RequestFamilyKey = 'course_change' | 'slot_change' | 'session_pause' | 'session_stop' | 'subscription';
export type RequestStatus = 'pending' | 'approved' | 'rejected' | 'cancelled';

export interface RequestFamily {
  key: RequestFamilyKey;
  icon: LucideIcon;
  label: FiveLangLabel;
  hint: FiveLangLabel;
}

/** What a student can ask the office for, in the order in which it is shown. */
export const REQUEST_FAMILIES: readonly RequestFamily[] = [
  {
    key: 'course_change',
    icon: CalendarX,
    label: fiveLangs(
      'Cours : report, rattrapage, absence',
      'Lessons: reschedule, make-up, absence',
      'الحصص: تأجيل، تعويض، غياب',
      'Уроки: перенос, отработка, отсутствие',
      'Clases: cambio de fecha, recuperación, ausencia',
    ),
    hint: fiveLangs(
      'Vos demandes portant sur un cours précis.',
      'Your requests about one particular lesson.',
      'طلباتك المتعلقة بحصة معيّنة.',
      'Ваши запросы по конкретному уроку.',
      'Tus solicitudes sobre una clase concreta.',
    ),
  },
  {
    key: 'slot_change',
    icon: CalendarClock,
    label: fiveLangs('Créneau et rythme', 'Slot and rhythm', 'الموعد والوتيرة', 'Время и ритм', 'Horario y ritmo'),
    hint: fiveLangs(
      "Changer d'horaire ou de nombre de cours par semaine.",
      'Change the time or the number of lessons per week.',
      'تغيير التوقيت أو عدد الحصص في الأسبوع.',
      'Изменить время или число уроков в неделю.',
      'Cambiar de hora o de número de clases por semana.',
    ),
  },
  {
    key: 'session_pause',
    icon: CirclePause,
    label: fiveLangs(
      'Pause et reprise',
      'Pause and resumption',
      'الإيقاف المؤقت والاستئناف',
      'Пауза и возобновление',
      'Pausa y reanudación',
    ),
    hint: fiveLangs(
      'Suspendre puis reprendre votre session.',
      'Suspend your session, then resume it.',
      'إيقاف جلستك مؤقتًا ثم استئنافها.',
      'Приостановить и затем возобновить сессию.',
      'Suspender tu sesión y reanudarla después.',
    ),
  },
  {
    key: 'session_stop',
    icon: CircleStop,
    label: fiveLangs('Arrêt de la session', 'Session stop', 'إنهاء الجلسة', 'Остановка сессии', 'Baja de la sesión'),
    hint: fiveLangs(
      'Ne pas renouveler à la fin de la session.',
      'Do not renew at the end of the session.',
      'عدم التجديد عند نهاية الجلسة.',
      'Не продлевать по окончании сессии.',
      'No renovar al final de la sesión.',
    ),
  },
  {
    key: 'subscription',
    icon: CreditCard,
    label: fiveLangs('Abonnement', 'Subscription', 'الاشتراك', 'Подписка', 'Suscripción'),
    hint: fiveLangs(
      'Fréquence, date de prélèvement, annulation.',
      'Frequency, payment date, cancellation.',
      'الوتيرة، تاريخ الاقتطاع، الإلغاء.',
      'Частота, дата списания, отмена.',
      'Frecuencia, fecha de cobro, cancelación.',
    ),
  },
];

/**
 * Keys must be in lower case, because the lookup lowers the word before it searches. A pause whose
 * resumption is asked for counts as waiting again, and both spellings of "cancelled" lead to the
 * same state.
 */
const ETATS: Record<string, RequestStatus> = {
  pending: 'pending',
  resume_pending: 'pending',
  approved: 'approved',
  accepted: 'approved',
  active: 'approved',
  done: 'approved',
  rejected: 'rejected',
  refused: 'rejected',
  denied: 'rejected',
  cancelled: 'cancelled',
  canceled: 'cancelled',
};

/** Each table has words of its own. One that is unknown waits, unless the office has decided. */
export function normalizeRequestStatus(status: string | null, decidedAt: string | null = null): RequestStatus {
  // A known word wins over the date: "refused" stays rejected with or without one. Null becomes an
  // empty word, which has no entry, so the date settles it. "ACCEPTED" gives approved; "resumed",
  // which is not in the table, gives approved when `decidedAt` is set and pending when it is null.
  return ETATS[(status ?? '').toLowerCase()] ?? (decidedAt ? 'approved' : 'pending');
}

/**
 * Cancelled requests have no counter of their own but are part of `total`, so the three counters
 * can add up to less: two pending and one cancelled give a total of 3.
 */
interface RequestSummary extends Record<Exclude<RequestStatus, 'cancelled'>, number> {
  total: number;
  /** When the newest was made. */
  lastAt: string | null;
}

/** The counters of a family, whose newest request comes first. */
export function summarizeRequests(
  requests: readonly { status: RequestStatus; createdAt: string | null }[],
): RequestSummary {
  const combien = (etat: RequestStatus) => requests.filter(({ status }) => status === etat).length;
  // The first request gives `lastAt` whatever its state, a cancelled one included. An empty list
  // gives zeros and null.
  return {
    total: requests.length,
    pending: combien('pending'),
    approved: combien('approved'),
    rejected: combien('rejected'),
    lastAt: requests[0]?.createdAt ?? null,
  };
}
