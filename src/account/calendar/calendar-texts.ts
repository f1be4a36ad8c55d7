/*
 * Holds the wording of the calendar subscription panel in five languages, one object per language,
 * gathered in a single table. The French object sets the shape, and the other four are typed
 * against it, so a forgotten or misspelt key stops the build instead of leaving a gap on screen. A
 * caller picks an object by language and reads plain strings from it: no text takes a value, and
 * the link itself is not part of the wording.
 */
import type { Langue } from '../../l10n/langue';

/**
 * This object is the model for the others: a key added here must be added to the other four before
 * the code compiles again. It has no `as const`, so the type of each value is `string` and not the
 * French sentence, which is what lets a translation differ. The reader is addressed as "vous".
 */
const fr = {
  title: 'Agenda (Google, Apple, Outlook…)',
  intro:
    'Abonnez votre calendrier à votre planning Nuvrel : vos cours apparaissent automatiquement et se mettent à jour tout seuls (ajouts, reports, annulations).',
  linkLabel: "Votre lien d'abonnement personnel (ne le partagez pas)",
  copy: 'Copier le lien',
  copied: 'Lien copié !',
  open: 'Ouvrir le fichier .ics',
  regen: 'Régénérer le lien',
  regenHint:
    "Régénérer révoque l'ancien lien (si vous l'avez partagé par erreur). Il faudra re-abonner vos calendriers.",
  regenConfirm: "Régénérer le lien ? L'ancien cessera de fonctionner et vos calendriers devront être re-abonnés.",
  howTitle: "Comment l'ajouter :",
  howGoogle: "Google Agenda : Paramètres → Ajouter un agenda → À partir de l'URL → collez le lien.",
  howApple: 'Apple Calendar (iPhone/Mac) : Fichier → Nouvel abonnement à un calendrier → collez le lien.',
  howOutlook: "Outlook : Ajouter un calendrier → S'abonner à partir du web → collez le lien.",
  refreshNote: 'Les calendriers se resynchronisent automatiquement (Google : toutes les ~6-24 h).',
  loading: 'Chargement…',
};
/**
 * Taken from the object itself, so the keys are written down once. `title`, for example, becomes
 * `title: string`, which 'Calendar (Google, Apple, Outlook…)' satisfies as well as the French
 * does.
 */
type Textes = typeof fr;

/**
 * The annotation belongs on the object and not just on the table at the end: TypeScript reports an
 * unknown key only on a literal that is checked directly, whereas the table would accept a
 * constant that has one key too many.
 */
const en: Textes = {
  title: 'Calendar (Google, Apple, Outlook…)',
  intro:
    'Subscribe your calendar to your Nuvrel schedule: your lessons appear by themselves and stay up to date (additions, postponements, cancellations).',
  linkLabel: 'Your personal subscription link (do not share it)',
  copy: 'Copy the link',
  copied: 'Link copied!',
  open: 'Open the .ics file',
  regen: 'Renew the link',
  regenHint:
    'Renewing revokes the old link (if you shared it by mistake). Your calendars will have to subscribe again.',
  regenConfirm: 'Renew the link? The old one will stop working and your calendars will have to subscribe again.',
  howTitle: 'How to add it:',
  howGoogle: 'Google Calendar: Settings → Add calendar → From URL → paste the link.',
  howApple: 'Apple Calendar (iPhone/Mac): File → New Calendar Subscription → paste the link.',
  howOutlook: 'Outlook: Add calendar → Subscribe from web → paste the link.',
  refreshNote: 'Calendars refresh by themselves (Google: every ~6-24 h).',
  loading: 'Loading…',
};

/**
 * The title wraps its Latin names in U+2066 and U+2069, which isolate a left-to-right run, so that
 * the list keeps its order inside a right-to-left line. Invisible direction marks also stand
 * before ".ics" and "(iPhone/Mac)"; retyping those strings by hand would lose them. The arrows in
 * the three how-to paths point left because the steps are read from right to left.
 */
const ar: Textes = {
  title: 'التقويم (\u2066Google, Apple, Outlook…\u2069)',
  intro: 'اربط تقويمك بجدول دروسك في Nuvrel: تظهر دروسك تلقائيًا وتتحدّث وحدها (إضافة، تأجيل، إلغاء).',
  linkLabel: 'رابط اشتراكك الشخصي (لا تشاركه)',
  copy: 'نسخ الرابط',
  copied: 'نُسخ الرابط!',
  open: 'فتح ملف ‎.ics',
  regen: 'تجديد الرابط',
  regenHint: 'يلغي التجديدُ الرابطَ القديم (إن شاركته خطأً). وسيلزم ربط تقاويمك من جديد.',
  regenConfirm: 'تجديد الرابط؟ سيتوقف القديم عن العمل وسيلزم ربط تقاويمك من جديد.',
  howTitle: 'كيف تضيفه:',
  howGoogle: 'تقويم Google: الإعدادات ← إضافة تقويم ← من عنوان URL ← ألصق الرابط.',
  howApple: 'تقويم Apple ‏(iPhone/Mac): ملف ← اشتراك جديد في تقويم ← ألصق الرابط.',
  howOutlook: 'Outlook: إضافة تقويم ← الاشتراك من الويب ← ألصق الرابط.',
  refreshNote: 'تتحدّث التقاويم تلقائيًا (Google: كل 6 إلى 24 ساعة تقريبًا).',
  loading: 'جارٍ التحميل…',
};

/**
 * The reader is addressed formally, as in French. The refresh interval is written into
 * `refreshNote` in each of the five languages, so a change to it has to be made five times.
 */
const ru: Textes = {
  title: 'Календарь (Google, Apple, Outlook…)',
  intro:
    'Подпишите свой календарь на расписание Nuvrel: уроки появляются и обновляются сами (новые, перенесённые, отменённые).',
  linkLabel: 'Ваша личная ссылка для подписки (никому её не давайте)',
  copy: 'Скопировать ссылку',
  copied: 'Ссылка скопирована!',
  open: 'Открыть файл .ics',
  regen: 'Обновить ссылку',
  regenHint:
    'Обновление отключает старую ссылку (если вы поделились ею по ошибке). Календари придётся подписать заново.',
  regenConfirm: 'Обновить ссылку? Старая перестанет работать, и календари придётся подписать заново.',
  howTitle: 'Как добавить:',
  howGoogle: 'Google Календарь: Настройки → Добавить календарь → По URL → вставьте ссылку.',
  howApple: 'Календарь Apple (iPhone/Mac): Файл → Новая подписка на календарь → вставьте ссылку.',
  howOutlook: 'Outlook: Добавить календарь → Подписаться из интернета → вставьте ссылку.',
  refreshNote: 'Календари обновляются сами (Google: каждые ~6–24 ч).',
  loading: 'Загрузка…',
};

/**
 * The reader is addressed as "tú" here, unlike the French "vous". What `regenHint` and
 * `regenConfirm` announce rests on `renewCalendarToken`, which overwrites the token in the user's
 * row; if that ever kept the earlier token usable, these sentences would have to change in all the
 * languages.
 */
const es: Textes = {
  title: 'Calendario (Google, Apple, Outlook…)',
  intro:
    'Suscribe tu calendario a tu horario de Nuvrel: tus clases aparecen solas y se actualizan automáticamente (nuevas, aplazadas, canceladas).',
  linkLabel: 'Tu enlace de suscripción personal (no lo compartas)',
  copy: 'Copiar el enlace',
  copied: '¡Enlace copiado!',
  open: 'Abrir el archivo .ics',
  regen: 'Renovar el enlace',
  regenHint:
    'Renovar anula el enlace antiguo (si lo compartiste por error). Tendrás que volver a suscribir tus calendarios.',
  regenConfirm: '¿Renovar el enlace? El antiguo dejará de funcionar y tendrás que volver a suscribir tus calendarios.',
  howTitle: 'Cómo añadirlo:',
  howGoogle: 'Google Calendar: Ajustes → Añadir calendario → Desde URL → pega el enlace.',
  howApple: 'Apple Calendar (iPhone/Mac): Archivo → Nueva suscripción a calendario → pega el enlace.',
  howOutlook: 'Outlook: Añadir calendario → Suscribirse desde la web → pega el enlace.',
  refreshNote: 'Los calendarios se sincronizan solos (Google: cada ~6-24 h).',
  loading: 'Cargando…',
};

/**
 * `Record<Langue, …>` asks for an entry for each language of the app, so a new member of `Langue`
 * fails to compile here until its texts exist. The shorthand makes the constant names the lookup
 * keys: renaming `ar` would break the table.
 */
export const CALENDAR_TEXTS: Record<Langue, Textes> = { fr, en, ar, ru, es };
