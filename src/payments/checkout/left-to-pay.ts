import { storedUserId } from '../../core/client/stored-sign-in';
import { forget, keep, readKeptRecord } from '../../core/device-storage';

const PARTI = 'nuvrel:left-to-pay';

/** In a browser the page of a payment takes the app's place: this tab knows meanwhile for whom is paid, and what. */
interface Depart {
  eleve: string;
  quoi: string;
}

export const noterDepart = (depart: Depart) => keep(PARTI, { ...depart, payeur: storedUserId() }, 'sessionStorage');
export const oublierDepart = () => forget(PARTI, 'sessionStorage');

/** Null also when somebody else has signed in on this tab since. */
export function lireDepart(): Depart | null {
  const depart = readKeptRecord(PARTI, 'sessionStorage') as (Depart & { payeur: string }) | null;
  return depart?.payeur === storedUserId() ? depart : null;
}
