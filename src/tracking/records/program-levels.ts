interface NiveauProgramme {
  value: number;
  fr: string;
  en: string;
  ar: string;
  ru: string;
}

const numerotes = Array.from({ length: 12 }, (_, rang): NiveauProgramme => {
  const n = rang + 1;
  return { value: n, fr: `Niveau ${n}`, en: `Level ${n}`, ar: `المستوى ${n}`, ru: `Уровень ${n}` };
});

/** The levels of the centre's programme, from the two preparatory ones to its end. */
export const PROGRAM_LEVELS: readonly NiveauProgramme[] = [
  { value: -2, fr: 'Tamhidi A', en: 'Tamhidi A', ar: 'تمهيدي أ', ru: 'Tamhidi A' },
  { value: -1, fr: 'Tamhidi B', en: 'Tamhidi B', ar: 'تمهيدي ب', ru: 'Tamhidi B' },
  ...numerotes,
  {
    value: 13,
    fr: 'Programme complété',
    en: 'Program completed',
    ar: 'البرنامج مكتمل',
    ru: 'Программа завершена',
  },
];

/** The half-year levels of the children's programme, whose keys trackings store. */
export const SAFF_LEVELS = Array.from({ length: 12 }, (_, rang) => {
  const saff = Math.floor(rang / 2) + 1;
  const fasl = (rang % 2) + 1;
  return { key: `saff${saff}_f${fasl}`, saff, fasl };
});

export function isSaffLevel(level: string | null | undefined): boolean {
  return SAFF_LEVELS.some(({ key }) => key === level);
}
