/*
 * Holds the built-in words on the state of the support office: the titles of its row, the notice
 * while it is closed, and the note on whose clock the hours follow. The French object sets the
 * keys, and its type asks the same ones of the other languages. The office row and its notice look
 * the words up by app language.
 */
import type { Langue } from '../../l10n/langue';

const fr = {
  online: 'Support en ligne',
  offline: 'Support fermé',
  title: 'Le bureau est actuellement fermé.',
  intro: "Vous pouvez néanmoins nous envoyer votre message. Il sera traité pendant les heures d'ouverture du bureau.",
  hours: "Horaires d'ouverture",
  reopen: 'Réouverture',
  paris: 'heure de Paris',
};

/**
 * The Record type asks for an entry per Langue, so the lookups need no fallback. `reopen` has no
 * colon of its own, because ClosedTemplate adds one before the date.
 */
export const CLOSED_NOTICE_TEXTS: Record<Langue, typeof fr> = {
  fr,
  en: {
    online: 'Support online',
    offline: 'Support closed',
    title: 'The office is currently closed.',
    intro: 'You can still send us your message. It will be handled during office opening hours.',
    hours: 'Opening hours',
    reopen: 'Reopening',
    paris: 'Paris time',
  },
  ar: {
    online: 'الدعم متاح الآن',
    offline: 'الدعم مغلق',
    title: 'المكتب مغلق حالياً.',
    intro: 'يمكنك مع ذلك إرسال رسالتك إلينا، وستُعالَج خلال ساعات عمل المكتب.',
    hours: 'ساعات العمل',
    reopen: 'إعادة الفتح',
    paris: 'بتوقيت باريس',
  },
  ru: {
    online: 'Поддержка на связи',
    offline: 'Поддержка закрыта',
    title: 'Администрация сейчас не работает.',
    intro: 'Вы всё равно можете отправить нам сообщение. Его рассмотрят в часы работы администрации.',
    hours: 'Часы работы',
    reopen: 'Открытие',
    paris: 'по парижскому времени',
  },
  es: {
    online: 'Soporte en línea',
    offline: 'Soporte cerrado',
    title: 'La secretaría está cerrada en este momento.',
    intro: 'Aun así, puedes enviarnos tu mensaje. Se tratará en el horario de apertura de la secretaría.',
    hours: 'Horario de apertura',
    reopen: 'Reapertura',
    paris: 'hora de París',
  },
};
