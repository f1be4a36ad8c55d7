/*
 * Holds the wording of a teacher's weekly grid of free times in five languages. The French object
 * sets the shape, and the type drawn from it makes the compiler reject a translation that lacks a
 * key. Texts that depend on a count or on times are functions; the rest are plain strings.
 */
import type { Langue } from '../../l10n/langue';

/**
 * The short days run from Sunday, so a weekday number from 0 to 6 is also the index of its name.
 */
const fr = {
  shortDays: ['Dim', 'Lun', 'Mar', 'Mer', 'Jeu', 'Ven', 'Sam'],
  noAvailability: 'Aucune disponibilité configurée pour ce professeur',
  currentSlot: 'Mon créneau actuel',
  // French keeps the singular for zero: 0 and 1 give "créneau libre", 2 gives "créneaux libres".
  freeCount: (n: number) => `${n} ${n > 1 ? 'créneaux libres' : 'créneau libre'}`,
  noneFreeThatDay: 'Aucun créneau libre ce jour-là',
  unavailable: 'Indisponible',
  prayerBlock: (times: string) => `Bloqué (prière) ${times}`,
  makeup: 'Rattrapage',
  tooShort: 'Trop court pour la durée choisie',
  legendFree: 'Disponible',
  legendMine: 'Mon choix',
  legendPrayer: 'Prière',
  prayerClash: 'Ce créneau chevauche un horaire de prière du professeur. Choisis un autre créneau.',
};
/**
 * The days are typed as a plain string[], so the compiler doesn't check that a translation has
 * seven of them.
 */
type Textes = typeof fr;

const en: Textes = {
  shortDays: ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'],
  noAvailability: 'This teacher has not set any availability',
  currentSlot: 'My current slot',
  // Unlike in French, zero takes the plural: "0 free slots", "1 free slot".
  freeCount: (n) => `${n} free ${n === 1 ? 'slot' : 'slots'}`,
  noneFreeThatDay: 'Nothing free on that day',
  unavailable: 'Unavailable',
  prayerBlock: (times) => `Blocked (prayer) ${times}`,
  makeup: 'Make-up lesson',
  tooShort: 'Too short for the chosen length',
  legendFree: 'Available',
  legendMine: 'My choice',
  legendPrayer: 'Prayer',
  prayerClash: 'This slot overlaps one of the teacher’s prayer times. Choose another one.',
};

const ru: Textes = {
  shortDays: ['Вс', 'Пн', 'Вт', 'Ср', 'Чт', 'Пт', 'Сб'],
  noAvailability: 'Преподаватель ещё не указал свободное время',
  currentSlot: 'Мой текущий слот',
  // The number stands after a colon because a Russian noun would need different forms after 1, 2
  // and 5.
  freeCount: (n) => `Свободно: ${n}`,
  noneFreeThatDay: 'В этот день нет свободных слотов',
  unavailable: 'Недоступно',
  prayerBlock: (times) => `Занято (молитва) ${times}`,
  makeup: 'Отработка',
  tooShort: 'Слишком мало для выбранной длительности',
  legendFree: 'Свободно',
  legendMine: 'Мой выбор',
  legendPrayer: 'Молитва',
  prayerClash: 'В это время у преподавателя молитва. Выберите другое время.',
};

const es: Textes = {
  shortDays: ['Dom', 'Lun', 'Mar', 'Mié', 'Jue', 'Vie', 'Sáb'],
  noAvailability: 'Este profesor no tiene disponibilidades configuradas',
  currentSlot: 'Mi horario actual',
  // As in French, only counts above 1 take the plural.
  freeCount: (n) => `${n} ${n > 1 ? 'horarios libres' : 'horario libre'}`,
  noneFreeThatDay: 'Ningún horario libre ese día',
  unavailable: 'No disponible',
  prayerBlock: (times) => `Bloqueado (oración) ${times}`,
  makeup: 'Recuperación',
  tooShort: 'Demasiado corto para la duración elegida',
  legendFree: 'Disponible',
  legendMine: 'Mi elección',
  legendPrayer: 'Oración',
  prayerClash: 'Esta franja coincide con un horario de oración del profesor. Elige otra franja.',
};

const ar: Textes = {
  shortDays: ['أحد', 'إثن', 'ثلا', 'أرب', 'خمي', 'جمع', 'سبت'],
  noAvailability: 'لم يتم تحديد توافر لهذا الأستاذ',
  currentSlot: 'موعدي الحالي',
  freeCount: (n) => `${n} متاح`,
  noneFreeThatDay: 'لا يوجد موعد متاح هذا اليوم',
  unavailable: 'غير متاح',
  // The times are left out here; a function that takes fewer parameters still fits the type.
  prayerBlock: () => 'محجوز للصلاة — لا يمكن الحجز',
  makeup: 'تعويض',
  tooShort: 'قصير جدا للمدة المحددة',
  legendFree: 'متاح',
  legendMine: 'اختياري',
  legendPrayer: 'صلاة',
  prayerClash: 'هذا الموعد يتعارض مع وقت صلاة الأستاذ. اختر موعدا آخر.',
};

/**
 * The Record type demands an entry for each language in Langue.
 */
export const AVAILABILITY_GRID_TEXTS: Record<Langue, Textes> = { fr, en, ar, ru, es };
