import { useCallback, useContext, useEffect } from 'react';
import { afficherAlerte } from '../../core/alerts';
import type { AuthUser } from '../../core/auth/auth-user';
import { backendClient } from '../../core/backend-client';
import { failureOf } from '../../core/client/failure';
import { forget, keep, readKept } from '../../core/device-storage';
import { langueDuCompte } from '../account-language';
import { estLangue, type Langue } from '../langue';
import { LangueAppliContext, useChoisirLangue } from './langue-appli';

/** The choice that a user made on this device, until the account knows it. */
const cleNonEnregistree = (id: string) => `appli_langue_choisie_${id}`;

export async function enregistrerLangue(id: string, langue: Langue): Promise<void> {
  const cle = cleNonEnregistree(id);
  keep(cle, langue);
  const { error } = await backendClient.from('profiles').update({ preferred_lang: langue }).eq('id', id);
  if (!error && readKept(cle) === langue) forget(cle);
}

/** The language of an account; null when it can't be read. */
export async function lireLangueDuCompte(id: string): Promise<Langue | null> {
  const choisie = readKept(cleNonEnregistree(id));
  if (estLangue(choisie)) {
    void enregistrerLangue(id, choisie);
    return choisie;
  }
  // With its id, the device's copy of this row follows the user's own changes.
  const profil = backendClient.from('profiles').select('id, preferred_lang, country, timezone').eq('id', id);
  const { data } = await profil.maybeSingle();
  return data && langueDuCompte(data);
}

/** A part of the app that somebody needs can't be had. */
export const direManque = (panne: unknown) => afficherAlerte(failureOf(panne).error);

/** Sets the interface to the language of the signed-in account; teachers always read Arabic. */
export function useAppliquerLangueDuCompte({ id, role }: Pick<AuthUser, 'id' | 'role'>): void {
  const { choisir, choisirSelonCompte } = useContext(LangueAppliContext);
  useEffect(() => {
    if (role === 'teacher') choisir('ar').catch(direManque);
    if (role !== 'student' && role !== 'parent') return;
    let monte = true;
    choisirSelonCompte(lireLangueDuCompte(id).then((langue) => (monte ? langue : null))).catch(direManque);
    return () => {
      monte = false;
    };
  }, [id, role, choisir, choisirSelonCompte]);
}

/** The user's own choice: it switches the interface at once and is kept with the account. */
export function useChangerLangue(user: Pick<AuthUser, 'id'> | null): (langue: Langue) => void {
  const choisir = useChoisirLangue();
  const id = user?.id;
  return useCallback(
    (langue) => {
      choisir(langue).catch(direManque);
      keep('app_lang', langue);
      if (id) void enregistrerLangue(id, langue);
    },
    [choisir, id],
  );
}
