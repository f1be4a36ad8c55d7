import { jourParis } from '../core/time/paris';
import { trueNow } from '../core/time/true-time';
import { langueConnue, type FiveLangLabel, type Langue } from './langue';

export type PartieExamen = 'first_half' | 'second_half' | 'level_exam';
/** What the student has done for the exam so far. */
export type EtapeExamen = 'a_faire' | 'rendu' | 'corrige';
export type EtatExamen = 'programme' | 'a_passer' | 'copie_envoyee' | 'corrige';

export const NIVEAUX_TAMHIDI: Record<number, FiveLangLabel> = {
  [-2]: { fr: 'Tamhidi Alif', en: 'Tamhidi Alif', ar: 'تمهيدي أ', ru: 'Тамхиди Алиф', es: 'Tamhidi Alif' },
  [-1]: { fr: 'Tamhidi Ba', en: 'Tamhidi Ba', ar: 'تمهيدي ب', ru: 'Тамхиди Ба', es: 'Tamhidi Ba' },
};
export const MOT_NIVEAU: FiveLangLabel = { fr: 'Niveau', en: 'Level', ar: 'المستوى', ru: 'Уровень', es: 'Nivel' };
export const LIBELLE_EXAMEN_NIVEAU: FiveLangLabel = {
  fr: 'Examen du niveau',
  en: 'Level exam',
  ar: 'امتحان المستوى',
  ru: 'Экзамен уровня',
  es: 'Examen del nivel',
};
export const LIBELLES_MOITIES: Record<'first_half' | 'second_half', FiveLangLabel> = {
  first_half: { fr: 'Première moitié', en: 'First half', ar: 'النصف الأول', ru: 'Первая половина', es: 'Primera mitad' },
  second_half: {
    fr: 'Deuxième moitié',
    en: 'Second half',
    ar: 'النصف الثاني',
    ru: 'Вторая половина',
    es: 'Segunda mitad',
  },
};

// Stored in French and recognised word for word when shown: change them only together with the notices.
const MESSAGES: Record<Langue, { titre: string; debut: string; fin: string }> = {
  fr: {
    titre: 'Examen prévu au prochain cours',
    debut: 'Votre prochain cours sera consacré à votre examen de niveau',
    fin: ". Rendez-vous sur la page « Examens » afin de télécharger et d'imprimer votre examen avant le cours.",
  },
  en: {
    titre: 'Exam planned for your next lesson',
    debut: 'Your next lesson will be devoted to your level exam',
    fin: '. Go to the “Exams” page to download and print your exam before the lesson.',
  },
  ar: {
    titre: 'امتحان مقرَّر في الدرس القادم',
    debut: 'سيُخصَّص درسك القادم لامتحان مستواك',
    fin: '. توجّه إلى صفحة «الامتحانات» لتحميل امتحانك وطباعته قبل الدرس.',
  },
  ru: {
    titre: 'Экзамен на следующем занятии',
    debut: 'Ваше следующее занятие будет посвящено экзамену на уровень',
    fin: '. Перейдите на страницу «Экзамены», чтобы скачать и распечатать экзамен до занятия.',
  },
  es: {
    titre: 'Examen previsto en la próxima clase',
    debut: 'Tu próxima clase estará dedicada a tu examen de nivel',
    fin: '. Ve a la página «Exámenes» para descargar e imprimir tu examen antes de la clase.',
  },
};

type Niveau = number | null | undefined;

/** The two levels before the first. */
export function estNiveauTamhidi(niveau: Niveau): boolean {
  return niveau === -2 || niveau === -1;
}

/** The exam parts that a teacher may schedule. */
export function partiesProposees(niveau: Niveau): PartieExamen[] {
  if (niveau === null || niveau === undefined) return [];
  return estNiveauTamhidi(niveau) ? ['level_exam'] : ['first_half', 'second_half'];
}

function estMoitie(partie: unknown): partie is keyof typeof LIBELLES_MOITIES {
  return partie === 'first_half' || partie === 'second_half';
}

/** "Niveau 3 — Première moitié" */
export function libelleExamen(niveau: Niveau, partie?: string | null, lang = 'fr'): string {
  if (niveau === null || niveau === undefined) return '';
  const langue = langueConnue(lang);
  const base = NIVEAUX_TAMHIDI[niveau]?.[langue] ?? `${MOT_NIVEAU[langue]} ${niveau}`;
  if (partie === 'level_exam' || (estNiveauTamhidi(niveau) && !partie)) {
    return `${base} — ${LIBELLE_EXAMEN_NIVEAU[langue]}`;
  }
  return estMoitie(partie) ? `${base} — ${LIBELLES_MOITIES[partie][langue]}` : base;
}

/** An exam is to be taken from the morning of its lesson's day, in Paris. */
export function etatExamen({
  etape,
  courseAt,
  maintenant = new Date(trueNow()),
}: {
  etape: EtapeExamen;
  courseAt?: string | null;
  maintenant?: Date;
}): EtatExamen {
  if (etape === 'corrige') return 'corrige';
  if (etape === 'rendu') return 'copie_envoyee';
  // An unreadable date has no day, which is never later.
  return jourParis(new Date(courseAt ?? '')) > jourParis(maintenant) ? 'programme' : 'a_passer';
}

/** A copy may be sent from the exam's day on, and again until it is marked. */
export function copieEnvoyable(etat: EtatExamen): boolean {
  return etat === 'a_passer' || etat === 'copie_envoyee';
}

/** The address that saves a file under this name. */
export function urlTelechargement<U extends string | null | undefined>(url: U, nom: string): U | string {
  if (!url) return url;
  return `${url}${url.includes('?') ? '&' : '?'}download=${encodeURIComponent(nom)}`;
}

/** Tells a student that the next lesson is the exam. */
export function messageExamenPrevu(label: string | null | undefined, lang = 'fr'): { titre: string; corps: string } {
  const { titre, debut, fin } = MESSAGES[langueConnue(lang)];
  return { titre, corps: `${debut}${label ? ` (${label})` : ''}${fin}` };
}

// --- No screen calls these yet

export function partieValide(partie: unknown): partie is PartieExamen {
  return partie === 'level_exam' || estMoitie(partie);
}

export const outilsExamens = {
  estNiveauTamhidi,
  partiesProposees,
  partieValide,
  libelleExamen,
  etatExamen,
  copieEnvoyable,
  urlTelechargement,
  messageExamenPrevu,
};
