/** What people are refused in ordinary use. */
export type RefusalCode =
  | 'taken'
  | 'too_late'
  | 'too_early'
  | 'after_the_end'
  | 'other_week'
  | 'no_absence_left'
  | 'waiting'
  | 'done'
  | 'heavy'
  | 'wrong_kind'
  | 'empty'
  | 'unreadable'
  | 'signed_out'
  | 'gone'
  | 'forbidden'
  | 'incomplete_form'
  /** No card subscription begins before a debt is paid. */
  | 'in_debt'
  /** Where nothing else fits. */
  | 'impossible';

const codes = new Map<string, RefusalCode>();

/**
 * The words of services, of the database and of the site are French. Whoever reads another language gets its own sentence
 * for the code, wherever the words are shown (`failureWords`):
 *
 *   return refusal(enFrancais('Fichier trop lourd (max 20 Mo)', 'heavy'));
 */
export function enFrancais(words: string, code: RefusalCode): string {
  codes.set(words, code);
  return words;
}

export const refusalCodeOf = (words: string): RefusalCode | undefined => codes.get(words);

/** What "no" means (409) where the site gives only words. */
const CONFLICTS: [path: RegExp, RefusalCode][] = [
  [/^\/api\/rattrapage\//, 'taken'],
  [/^\/api\/((stripe|paypal)\/checkout|wise)/, 'done'],
  [
    /^\/api\/(student\/declare-absence|session-pause\/student-action|stripe|paypal|sessions\/(payer|slot-change))/,
    'gone',
  ],
];
const BY_STATUS: Record<number, RefusalCode> = {
  400: 'incomplete_form',
  401: 'signed_out',
  403: 'forbidden',
  404: 'gone',
  413: 'heavy',
  415: 'wrong_kind',
};

export function siteRefusalCode(path: string, status: number, words: string): RefusalCode {
  if (/\bdette\b/i.test(words)) return 'in_debt';
  const conflict = status === 409 && CONFLICTS.find(([known]) => known.test(path));
  return conflict ? conflict[1] : (BY_STATUS[status] ?? 'impossible');
}

/** The database raises its refusals without a code of their own. */
const OF_THE_DATABASE: [RegExp, RefusalCode][] = [
  [/pas encore (commencé|terminé)|attendu 15 minutes/, 'too_early'],
  [/expirée|dépassé|plus annulable|plus à confirmer/, 'too_late'],
  [/attend déjà|Une pause est demandée/, 'waiting'],
  [/non autorisée|ne pouvez pas|Seul le bureau|autre personne/, 'forbidden'],
];

export function databaseRefusalCode(words: string): RefusalCode {
  return OF_THE_DATABASE.find(([known]) => known.test(words))?.[1] ?? 'impossible';
}
