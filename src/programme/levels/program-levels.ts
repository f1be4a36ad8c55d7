import { ORDINAUX_AR, ordinalFr } from '../../l10n/counts';
import { type FiveLangLabel, fiveLangs, langueConnue, textPicker } from '../../l10n/langue';

const numerotes = Array.from({ length: 12 }, (_, rang) => {
  const n = rang + 1;
  return { value: n, ...fiveLangs(`Niveau ${n}`, `Level ${n}`, `المستوى ${n}`, `Уровень ${n}`, `Nivel ${n}`) };
});

/** The levels of the centre's programme, from the two preparatory ones to its end. */
export const PROGRAM_LEVELS: readonly (FiveLangLabel & { value: number })[] = [
  { value: -2, ...fiveLangs('Tamhidi A', 'Tamhidi A', 'تمهيدي أ', 'Tamhidi A', 'Tamhidi A') },
  { value: -1, ...fiveLangs('Tamhidi B', 'Tamhidi B', 'تمهيدي ب', 'Tamhidi B', 'Tamhidi B') },
  ...numerotes,
  {
    value: 13,
    ...fiveLangs(
      'Programme complété',
      'Program completed',
      'البرنامج مكتمل',
      'Программа завершена',
      'Programa completado',
    ),
  },
];

/** A student's level in the centre's programme: Arabic or English; every other language reads French. */
export function programLevelLabel(value: number | string | null | undefined, lang: string): string {
  if (value === null || value === undefined) return '—';
  const niveau = PROGRAM_LEVELS.find((connu) => connu.value === Number(value));
  if (!niveau) return String(value);
  return lang === 'ar' || lang === 'en' ? niveau[lang] : niveau.fr;
}

/** The half-year levels of the children's programme, whose keys trackings store. */
export const SAFF_LEVELS = Array.from({ length: 12 }, (_, rang) => {
  const saff = Math.floor(rang / 2) + 1;
  const fasl = (rang % 2) + 1;
  return { key: `saff${saff}_f${fasl}`, saff, fasl };
});

export function isSaffLevel(level: string | null | undefined): boolean {
  return SAFF_LEVELS.some(({ key }) => key === level);
}

/** "1re année · 2e semestre"; empty for what is no level of the children's programme. */
export function saffLevelLabel(key: string, lang = 'fr'): string {
  const niveau = SAFF_LEVELS.find((connu) => connu.key === key);
  if (!niveau) return '';
  const { saff, fasl } = niveau;
  const textes = fiveLangs(
    `${ordinalFr(saff, true)} année · ${ordinalFr(fasl)} semestre`,
    `Grade ${saff} · semester ${fasl}`,
    `الصف ${ORDINAUX_AR[saff - 1]} · الفصل الدراسي ${ORDINAUX_AR[fasl - 1]}`,
    `${saff}-й класс · ${fasl}-й семестр`,
    `${saff}.º curso · ${fasl}.º semestre`,
  );
  return textPicker(textes, lang);
}

/** The level that a lesson's record names, of either programme. Records have no Russian words. */
export function trackingLevelLabel(level: string | number | null | undefined, lang: string): string {
  const texte = String(level ?? '').trim();
  const langue = lang === 'ru' ? 'fr' : langueConnue(lang);
  const niveau = PROGRAM_LEVELS.find(({ value }) => String(value) === texte);
  return niveau?.[langue] ?? (saffLevelLabel(texte, langue) || texte);
}
