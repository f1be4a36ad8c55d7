import type { Lecteur } from './dates';
import type { Textes, TextesHoraire } from './labels';
import type { PlanningNoticeItem, PlanningNoticeMetadata } from './metadata';

export interface Contexte extends Lecteur {
  m: PlanningNoticeMetadata;
  t: Textes;
  h: TextesHoraire;
  items: readonly PlanningNoticeItem[];
  /** How many lessons are concerned, at least one. */
  n: number;
  student: string;
  /** " (subject, level)", or nothing */
  suffix: string;
  /** "subject, level" */
  what: string;
}

/** Values by label, in the order of the screen; a row without a value is left out. */
export type Lignes = Partial<Record<keyof Textes['labels'] | 'durBefore' | 'durAfter', string>>;

export interface Contenu {
  titre: string;
  phrases: string[];
  lignes: Lignes;
}

export function avecMotif({ titre, phrases, lignes }: Contenu, reason: string, t: Textes): Contenu {
  return { titre, phrases: reason ? [...phrases, t.bodies.reason(reason)] : phrases, lignes: { ...lignes, reason } };
}

export function lignesAvantApres(avant: string, apres: string, h: TextesHoraire): string[] {
  return [`${h.before}: ${avant}`, `${h.after}: ${apres}`];
}

export function changementDeDuree(avant: number, apres: number, h: TextesHoraire): Omit<Contenu, 'titre'> {
  const [durBefore, durAfter] = [h.minutes(avant), h.minutes(apres)];
  return {
    phrases: [`${h.durBefore}: ${durBefore}`, `${h.durAfter}: ${durAfter}`],
    lignes: { durBefore, durAfter },
  };
}
