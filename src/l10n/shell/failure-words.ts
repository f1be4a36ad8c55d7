import { refusalCodeOf } from '../../core/client/refusals';
import { boundSpaces } from '../french-spaces';
import type { TextesAppli } from './textes-fr';

/** What a person reads of a failure's `error`: the app's own words where neither the backend nor a service has any. */
export function failureWords(error: string, t: TextesAppli): string {
  if (error === 'no_answer') return t.pasDeReseau;
  if (error === 'changed') return t.changeEntreTemps;
  if (error === 'incomplete') return t.partieManquante;
  if (error === 'unavailable') return t.serviceEnPanne;
  const code = refusalCodeOf(error);
  return (code && t.refus?.[code]) ?? boundSpaces(error);
}
