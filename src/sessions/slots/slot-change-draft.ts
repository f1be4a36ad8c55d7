import { type GridSlotSelection, choixVersParis } from './chosen-times';
import {
  type WeeklySlot,
  creneauxSeChevauchent,
  memesCreneaux,
  minutesOfDay,
  timeToMinutes,
  trierCreneaux,
} from './weekly-slots';

export type ActionDeCreneau = 'keep' | 'change' | 'drop';

/** What the change starts from. */
export interface Depart {
  kind: 'slot_change' | 'frequency_change';
  /** On the Paris clock. */
  current: readonly WeeklySlot[];
  lengthNow: number;
}

export interface Choix {
  /** One for each current slot. */
  actions: readonly ActionDeCreneau[];
  perWeek: number;
  length: number;
  picks: readonly GridSlotSelection[];
}

export function choixInitial({ kind, current, lengthNow }: Depart): Choix {
  const seul = kind === 'slot_change' && current.length === 1;
  return {
    actions: current.map(() => (seul ? 'change' : 'keep')),
    perWeek: Math.max(1, current.length),
    length: lengthNow,
    picks: [],
  };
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

export interface CreneauDemande extends WeeklySlot {
  nouveau: boolean;
}

/** The week as it will be, on the Paris clock: every lesson takes the new length, also those that stay. */
export function planningDemande(
  { current }: Depart,
  { actions, length, picks }: Choix,
  zone: string,
  maintenant: Date,
): CreneauDemande[] {
  const gardes = current.filter((_, i) => actions[i] === 'keep').map((creneau) => ({ ...creneau, nouveau: false }));
  const choisis = picks.map((choix) => ({ ...choixVersParis(choix, zone, maintenant), nouveau: true }));
  return trierCreneaux([...gardes, ...choisis].map((creneau) => ({ ...creneau, durationMin: length })));
}

export type Manque = 'nothingChanges' | 'tickSlot' | 'markRemovals' | 'sameSlot' | 'pickSlots' | 'overlap';

/** What is still missing before the request can be sent, or null. */
export function manque(depart: Depart, choix: Choix, demande: readonly CreneauDemande[]): Manque | null {
  const { kind, current, lengthNow } = depart;
  const { actions, length, picks } = choix;
  const { perWeekNow, target, toRemove, toPick } = compter(depart, choix);
  const aucunChange = !actions.includes('change');
  if (kind === 'frequency_change' && target === perWeekNow && aucunChange && length === lengthNow) {
    return 'nothingChanges';
  }
  if (kind === 'slot_change' && current.length > 0 && aucunChange) return 'tickSlot';
  if (actions.filter((action) => action === 'drop').length !== toRemove) return 'markRemovals';
  if (toPick > 0 && picks.length === toPick && memesCreneaux(demande, current)) return 'sameSlot';
  if (picks.length !== toPick) return 'pickSlots';
  const seGenent = demande.some((a, i) => demande.slice(i + 1).some((b) => creneauxSeChevauchent(a, b)));
  return seGenent ? 'overlap' : null;
}

/** The student's own lessons at slots that are given up take no time. */
export function sansCreneaux<B extends { dayOfWeek: number; startTime: string }>(
  busy: readonly B[],
  rendus: readonly WeeklySlot[],
): B[] {
  return busy.filter(
    ({ dayOfWeek, startTime }) =>
      !rendus.some(
        ({ dow, hour, minute }) => dow === dayOfWeek && minutesOfDay(hour, minute) === timeToMinutes(startTime),
      ),
  );
}
