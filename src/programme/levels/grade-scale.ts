/*
 * Turns marks out of 20 into means, written forms, appreciations and colours. `moyenne` and
 * `gradeMention` read marks through `nombre`, which makes a blank NaN, so a missing mark doesn't
 * count as zero. Means are returned unrounded, so a comparison with a threshold sees the exact
 * value.
 */
import { type Langue, langueConnue } from '../../l10n/langue';
import { FOND, TRAIT } from '../../ui/tones';

type Ton = 'emerald' | 'blue' | 'amber' | 'rose';

/** The appreciation of a mean out of 20, from each of these marks on. */
const MENTIONS: readonly ({ des: number; tone: Ton } & Record<Langue, string>)[] = [
  {
    des: 18,
    tone: 'emerald',
    fr: 'Excellent — Félicitations',
    en: 'Excellent — Congratulations',
    ar: 'ممتاز — تهانينا',
    ru: 'Отлично — Поздравляем',
    es: 'Excelente — Enhorabuena',
  },
  {
    des: 15,
    tone: 'emerald',
    fr: 'Très bien — Bon travail',
    en: 'Very good — Good job',
    ar: 'جيد جداً — عمل جيد',
    ru: 'Очень хорошо — Молодец',
    es: 'Muy bien — Buen trabajo',
  },
  {
    des: 12,
    tone: 'blue',
    fr: 'Bien — Assez bien',
    en: 'Good — Fairly good',
    ar: 'جيد — حسن',
    ru: 'Хорошо — Неплохо',
    es: 'Bien — Bastante bien',
  },
  {
    des: 10,
    tone: 'amber',
    fr: 'Passable — Moyen',
    en: 'Pass — Average',
    ar: 'مقبول — متوسط',
    ru: 'Удовлетворительно — Средне',
    es: 'Suficiente — Regular',
  },
  {
    des: -Infinity,
    tone: 'rose',
    fr: 'Insuffisant — À améliorer',
    en: 'Insufficient — To improve',
    ar: 'غير كاف — بحاجة للتحسين',
    ru: 'Недостаточно — Нужно улучшить',
    es: 'Insuficiente — A mejorar',
  },
];

/** A mean's ground, text and line. */
export const TONE_CLASSES: Record<Ton, string> = {
  emerald: `${FOND.emerald} ${TRAIT.emerald}`,
  blue: `${FOND.blue} ${TRAIT.blue}`,
  amber: `${FOND.amber} ${TRAIT.amber}`,
  rose: `${FOND.rose} ${TRAIT.rose}`,
};

/**
 * `Number(null)` and `Number('')` are 0, hence the test first. Words such as "absent" become NaN
 * by themselves.
 */
const nombre = (note: unknown) => (note === null || note === undefined || note === '' ? NaN : Number(note));

/** The mean of the marks that there are; null without any. */
export function moyenne(notes: readonly unknown[]): number | null {
  // [10, null, 16] keeps two marks and gives 13.
  const lues = notes.map(nombre).filter(Number.isFinite);
  return lues.length > 0 ? lues.reduce((somme, note) => somme + note, 0) / lues.length : null;
}

/** "14/20", "14.50/20" */
export function ecrireMoyenne(note: number): string {
  // The test sees the unrounded mean: 14.999 is written "15.00/20", not "15/20".
  return `${Number.isInteger(note) ? note : note.toFixed(2)}/20`;
}

export function gradeMention(note: unknown, lang = 'fr'): { label: string; tone: Ton } {
  // The first match wins, so MENTIONS must run from the highest mark down: 17.99 misses 18 and
  // takes 15. NaN isn't even >= -Infinity, so a missing mark finds nothing and gets the dash.
  const mention = MENTIONS.find(({ des }) => nombre(note) >= des);
  return mention ? { label: mention[langueConnue(lang)], tone: mention.tone } : { label: '—', tone: 'blue' };
}

/** The colours of one mark out of 20: its steps are not those of the appreciation. */
export function scoreColor(note: number | null | undefined): string {
  if (note === null || note === undefined) return `${FOND.neutral} ${TRAIT.neutral}`;
  // 15.5 is blue here, though its appreciation is emerald from 15 on.
  return TONE_CLASSES[note >= 16 ? 'emerald' : note >= 12 ? 'blue' : note >= 10 ? 'amber' : 'rose'];
}
