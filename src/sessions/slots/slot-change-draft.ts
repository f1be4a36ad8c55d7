import { FUSEAU_REFERENCE, type HoraireHebdo, hhmm, partiesHoraires } from '../../core/time/paris';
import { type GridSlotSelection, choixVersParis } from './chosen-times';
import type { PlanningDuProf, PlanningHebdo, TempsPris } from './teacher-week-service';
import { type WeeklySlot, creneauxSeChevauchent, memeHeure, memesCreneaux, trierCreneaux } from './weekly-slots';

export type ActionDeCreneau = 'keep' | 'change' | 'drop';

/** What the change starts from. */
export interface Depart {
  kind: 'slot_change' | 'frequency_change';
  /** On the Paris clock. */
  current: readonly WeeklySlot[];
  /** Of a lesson more. */
  lengthNow: number;
}

export interface Choix {
  /** One for each current slot. */
  actions: readonly ActionDeCreneau[];
  perWeek: number;
  /** Of every lesson; null: each keeps its own. */
  length: number | null;
  picks: readonly GridSlotSelection[];
}

export function choixInitial({ kind, current }: Depart): Choix {
  const seul = kind === 'slot_change' && current.length === 1;
  return {
    actions: current.map(() => (seul ? 'change' : 'keep')),
    perWeek: Math.max(1, current.length),
    length: null,
    picks: [],
  };
}

/** The same choice after somebody else has moved the session: what still stands is chosen as before. */
export function choixReporte(choix: Choix, avant: Depart, apres: Depart): Choix {
  const initial = choixInitial(apres);
  const actions = apres.current.map((creneau, i) => {
    const rang = avant.current.findIndex((ancien) => memesCreneaux([ancien], [creneau]));
    return choix.actions[rang] ?? initial.actions[i]!;
  });
  const memeNombre = choix.perWeek === Math.max(1, avant.current.length);
  return { ...choix, actions, perWeek: memeNombre ? initial.perWeek : choix.perWeek };
}

/** Times were free for another number, another length or other slots given up: they are chosen anew. */
export const avecNombre = (choix: Choix, perWeek: number): Choix => ({
  ...choix,
  perWeek,
  actions: choix.actions.map(() => 'keep'),
  picks: [],
});

export const avecAction = (choix: Choix, rang: number, action: ActionDeCreneau): Choix => ({
  ...choix,
  actions: choix.actions.map((autre, i) => (i === rang ? action : autre)),
  picks: [],
});

export const avecLongueur = (choix: Choix, length: number): Choix => ({ ...choix, length, picks: [] });

export interface Comptes {
  perWeekNow: number;
  target: number;
  toAdd: number;
  toRemove: number;
  toPick: number;
}

export function compter({ kind, current }: Depart, { actions, perWeek }: Choix): Comptes {
  const perWeekNow = Math.max(1, current.length);
  const target = kind === 'slot_change' ? perWeekNow : perWeek;
  const toAdd = Math.max(0, target - perWeekNow);
  const changes = actions.filter((action) => action === 'change').length;
  return {
    perWeekNow,
    target,
    toAdd,
    toRemove: Math.max(0, perWeekNow - target),
    toPick: current.length === 0 ? target : changes + toAdd,
  };
}

/** How long each new lesson will be, in the order in which they are chosen. */
export function dureesAChoisir(depart: Depart, choix: Choix): number[] {
  const { actions, length } = choix;
  const rendues = depart.current.filter((_, i) => actions[i] === 'change').map(({ durationMin }) => durationMin);
  return Array.from({ length: compter(depart, choix).toPick }, (_, i) => length ?? rendues[i] ?? depart.lengthNow);
}

export interface CreneauDemande extends WeeklySlot {
  nouveau: boolean;
}

/** The week as it will be, on the Paris clock: a new length is that of every lesson, also of those that stay. */
export function planningDemande(depart: Depart, choix: Choix, zone: string, maintenant: Date): CreneauDemande[] {
  const { actions, length, picks } = choix;
  const gardes = depart.current
    .filter((_, i) => actions[i] === 'keep')
    .map((creneau) => ({ ...creneau, durationMin: length ?? creneau.durationMin, nouveau: false }));
  const durees = dureesAChoisir(depart, choix);
  const choisis = picks.map((pick, i) => ({
    ...choixVersParis(pick, zone, maintenant),
    durationMin: durees[i] ?? length ?? depart.lengthNow,
    nouveau: true,
  }));
  return trierCreneaux([...gardes, ...choisis]);
}

export type Manque = 'nothingChanges' | 'tickSlot' | 'markRemovals' | 'sameSlot' | 'pickSlots' | 'overlap';

/** What is still missing before the request can be sent, or null. */
export function manque(depart: Depart, choix: Choix, demande: readonly CreneauDemande[]): Manque | null {
  const { kind, current } = depart;
  const { actions, length, picks } = choix;
  const memeLongueur = length === null || current.every(({ durationMin }) => durationMin === length);
  const { perWeekNow, target, toRemove, toPick } = compter(depart, choix);
  const aucunChange = !actions.includes('change');
  if (kind === 'frequency_change' && target === perWeekNow && aucunChange && memeLongueur) {
    return 'nothingChanges';
  }
  if (kind === 'slot_change' && current.length > 0 && aucunChange) return 'tickSlot';
  if (actions.filter((action) => action === 'drop').length !== toRemove) return 'markRemovals';
  if (toPick > 0 && picks.length === toPick && memesCreneaux(demande, current)) return 'sameSlot';
  if (picks.length !== toPick) return 'pickSlots';
  const seGenent = demande.some((a, i) => demande.slice(i + 1).some((b) => creneauxSeChevauchent(a, b)));
  return seGenent ? 'overlap' : null;
}

/** What a session takes itself: with other weekly times all of it moves. */
interface TempsPropres {
  /** Its weekly times, on the Paris clock. */
  creneaux: readonly HoraireHebdo[];
  /** When its lessons are that are still to come. */
  cours: readonly string[];
}

/** In a week in which the session has no lesson, its hour may be somebody else's. */
export function estPropre({ start, kind }: TempsPris, { creneaux, cours }: TempsPropres): boolean {
  if (kind !== 'weekly_slot') return cours.some((date) => Date.parse(date) === start.getTime());
  const horaire = partiesHoraires(start, FUSEAU_REFERENCE);
  return creneaux.some((creneau) => memeHeure(creneau, horaire));
}

/** The week to choose from: of the session itself, only the times that stay are taken in it. */
export function semaineLibre(
  { booked, ...planning }: PlanningDuProf,
  siens: TempsPropres,
  demande: readonly CreneauDemande[],
): PlanningHebdo {
  const gardes = demande.flatMap(({ dow, hour, minute, durationMin, nouveau }) =>
    nouveau ? [] : { dayOfWeek: dow, startTime: hhmm(hour, minute), durationMin },
  );
  return { ...planning, booked: [...booked.filter((pris) => !estPropre(pris, siens)), ...gardes] };
}
