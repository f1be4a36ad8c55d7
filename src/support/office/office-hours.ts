import { makeParisDate, parisDateParts, parisDayOfWeek } from '../../core/time/paris';
import { trueNow } from '../../core/time/true-time';
import { OFFICE_EMAILS } from '../../settings';

/** The brothers' office serves men, the sisters' office women. */
export type OfficeSide = 'brothers' | 'sisters';

/** One office. Its hours are those of the Paris clock. */
export interface OfficeHours {
  /** 0 = Sunday … 6 = Saturday */
  openDays: readonly number[];
  openHour: number;
  /** Closed from this hour on. */
  closeHour: number;
  email: string;
  /** The office's own words while it is closed; they may have places to fill in, see `ClosedTemplate`. */
  closedMessageFr: string;
  closedMessageEn: string;
  closedMessageAr: string;
  closedMessageRu: string;
}

export interface SupportSettings extends Record<OfficeSide, OfficeHours> {
  updatedAt: string | null;
  updatedBy: string | null;
}

const defaultHours = (side: OfficeSide): OfficeHours => ({
  openDays: [0, 1, 2, 3, 6],
  openHour: 8,
  closeHour: 17,
  email: OFFICE_EMAILS[side],
  closedMessageFr: 'Le bureau est actuellement fermé. Nous reviendrons vers vous dès la prochaine ouverture.',
  closedMessageEn: 'The office is currently closed. We will get back to you at the next opening.',
  closedMessageAr: 'المكتب مغلق حالياً. سنعود إليك في وقت الفتح القادم.',
  closedMessageRu: 'Офис сейчас закрыт. Мы свяжемся с вами при следующем открытии.',
});

export const DEFAULT_SUPPORT_SETTINGS: SupportSettings = {
  brothers: defaultHours('brothers'),
  sisters: defaultHours('sisters'),
  updatedAt: null,
  updatedBy: null,
};

/** The office that serves a student or a teacher. */
export function contextFromGender(gender: string | null | undefined): OfficeSide {
  return gender === 'female' ? 'sisters' : 'brothers';
}

export function isOfficeOpen({ openDays, openHour, closeHour }: OfficeHours, now = new Date(trueNow())): boolean {
  const { hour } = parisDateParts(now);
  return openDays.includes(parisDayOfWeek(now)) && openHour <= hour && hour < closeHour;
}

/** When the office opens its doors next; while it is open, that is on its next day. Null when no day is open: holidays. */
export function nextOfficeOpening({ openDays, openHour }: OfficeHours, now = new Date(trueNow())): Date | null {
  const { year, month, day, hour } = parisDateParts(now);
  const today = parisDayOfWeek(now);
  for (let days = hour < openHour ? 0 : 1; days <= 7; days += 1) {
    if (openDays.includes((today + days) % 7)) return makeParisDate(year, month, day + days, openHour, 0);
  }
  return null;
}

/** The office's week begins on Saturday. */
const OFFICE_WEEK_ORDER = [6, 0, 1, 2, 3, 4, 5];

/** The days on which it is open, or closed, in the order of its week. */
export function officeDays({ openDays }: OfficeHours, open: boolean): number[] {
  return OFFICE_WEEK_ORDER.filter((day) => openDays.includes(day) === open);
}

// --- No screen calls these yet

/** The office that an agent belongs to. */
export function contextFromRole(role: string | null | undefined): OfficeSide | null {
  if (role === 'agent_male') return 'brothers';
  return role === 'agent_female' ? 'sisters' : null;
}
