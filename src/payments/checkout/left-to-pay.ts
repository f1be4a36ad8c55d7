import { forget, keep, readKeptRecord } from '../../core/client/device-storage';

const PARTI = 'nuvrel:left-to-pay';

/** In a browser the page of a payment takes the app's place: this tab knows meanwhile who pays, and what. */
interface Depart {
  eleve: string;
  quoi: string;
}

export const noterDepart = (depart: Depart) => keep(PARTI, depart, 'sessionStorage');
export const lireDepart = () => readKeptRecord(PARTI, 'sessionStorage') as Depart | null;
export const oublierDepart = () => forget(PARTI, 'sessionStorage');
