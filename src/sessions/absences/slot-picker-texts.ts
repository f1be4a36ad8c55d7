/*
 * Holds the wording of the weekly picker of free times in five languages. The French object sets
 * the shape, the others are checked against it, and the record at the end lets a component pick
 * one by the user's language. Entries with a changing part are functions, which get dates, minutes
 * or time zone labels already formatted.
 */
import type { Langue } from '../../l10n/langue';

const fr = {
  prevWeek: 'Semaine précédente',
  nextWeek: 'Semaine suivante',
  weekOf: (debut: string, fin: string) => `Semaine du ${debut} → ${fin}`,
  loading: 'Chargement des disponibilités…',
  noAvailability: 'Aucune disponibilité configurée pour ce professeur.',
  freeOnly: 'Libre uniquement',
  selected: 'Sélectionné',
  excluded: (minutes: number) => `🕌 Prières + cours déjà réservés (toutes sessions) exclus · Durée : ${minutes} min`,
  tzParis: '🌍 Heures affichées : heure de Paris',
  tzNote: (fuseau: string) => `🌍 Heures affichées dans ton fuseau : ${fuseau}`,
};
/**
 * Without `as const`, each text here has the type `string`, not its French wording, so a
 * translation may differ in words but not in keys. A key added to `fr` must be added to all the
 * others before this compiles.
 */
type Textes = typeof fr;

const en: Textes = {
  prevWeek: 'Previous week',
  nextWeek: 'Next week',
  // The parameters need no types, as they come from `Textes`.
  weekOf: (debut, fin) => `Week of ${debut} → ${fin}`,
  loading: 'Loading availability…',
  noAvailability: 'No availability configured for this teacher.',
  freeOnly: 'Free only',
  selected: 'Selected',
  excluded: (minutes) => `🕌 Prayers + already-booked classes (all sessions) excluded · Duration: ${minutes} min`,
  tzParis: '🌍 Times shown in Paris time',
  tzNote: (fuseau) => `🌍 Times shown in your timezone: ${fuseau}`,
};

const ar: Textes = {
  prevWeek: 'الأسبوع السابق',
  nextWeek: 'الأسبوع التالي',
  // The arrow is turned round because Arabic runs from right to left and text layout doesn't
  // mirror arrows: it still points from the first day to the last.
  weekOf: (debut, fin) => `أسبوع ${debut} ← ${fin}`,
  loading: 'جارٍ تحميل الأوقات المتاحة…',
  noAvailability: 'لا توجد أوقات متاحة مُعدّة لهذا الأستاذ.',
  freeOnly: 'المتاح فقط',
  selected: 'محدد',
  excluded: (minutes) => `🕌 أوقات الصلاة والحصص المحجوزة (في كل الجلسات) مستثناة · المدة: ${minutes} دقيقة`,
  tzParis: '🌍 الأوقات معروضة بتوقيت باريس',
  tzNote: (fuseau) => `🌍 الأوقات معروضة بتوقيتك المحلي: ${fuseau}`,
};

const ru: Textes = {
  prevWeek: 'Предыдущая неделя',
  nextWeek: 'Следующая неделя',
  weekOf: (debut, fin) => `Неделя с ${debut} → ${fin}`,
  loading: 'Загрузка доступности…',
  noAvailability: 'Для этого преподавателя доступность не настроена.',
  freeOnly: 'Только свободные',
  selected: 'Выбрано',
  excluded: (minutes) =>
    `🕌 Время молитв и уже занятые уроки (во всех сессиях) исключены · Длительность: ${minutes} мин`,
  tzParis: '🌍 Время указано по Парижу',
  tzNote: (fuseau) => `🌍 Время указано в вашем часовом поясе: ${fuseau}`,
};

const es: Textes = {
  prevWeek: 'Semana anterior',
  nextWeek: 'Semana siguiente',
  weekOf: (debut, fin) => `Semana del ${debut} → ${fin}`,
  loading: 'Cargando disponibilidades…',
  noAvailability: 'Este profesor no tiene disponibilidades configuradas.',
  freeOnly: 'Solo libres',
  selected: 'Seleccionado',
  excluded: (minutes) =>
    `🕌 Oraciones + clases ya reservadas (todas las sesiones) excluidas · Duración: ${minutes} min`,
  tzParis: '🌍 Horas mostradas: hora de París',
  tzNote: (fuseau) => `🌍 Horas mostradas en tu zona horaria: ${fuseau}`,
};

/**
 * `Record` demands an entry for each `Langue`, so a lookup needs no fallback.
 */
export const textesChoixCreneau: Record<Langue, Textes> = { fr, en, ar, ru, es };
