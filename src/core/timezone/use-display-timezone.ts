/*
 * Gives a component the display zone at once from the role and the device, then again when a
 * teacher's profile has been read. Other roles cause no request.
 */
import { useEffect, useMemo, useState } from 'react';
import { useAuth } from '../auth/auth-context';
import { backendClient } from '../backend-client';
import { dedupeFetch } from '../cache/query-cache';
import { lignesAnnexes } from '../client/read-rows';
import { type DisplayTimezone, fuseauAppareil, resolveDisplayTimezone } from './display-timezone';

/** The zone in which the signed-in user reads times. */
export function useDisplayTimezone(): DisplayTimezone {
  const { user } = useAuth();
  const role = user?.role;
  const id = role === 'teacher' ? user?.id : undefined; // for all others the device's zone comes first
  // The zone is kept with its owner's id, so that after a change of user the former one's zone
  // isn't applied.
  const [profil, setProfil] = useState<{ id: string; timezone: string | null } | null>(null);

  useEffect(() => {
    if (!id) return;
    // An answer that comes after the unmount or a change of id is dropped.
    let affiche = true;
    fuseauDuProfil(id).then(
      (timezone) => {
        if (affiche) setProfil({ id, timezone });
      },
      () => {}, // the device's zone serves until it can be read
    );
    return () => {
      affiche = false;
    };
  }, [id]);

  const profileTimezone = profil?.id === id ? profil?.timezone : null;
  // The same object is returned until the role or profile zone changes, so it can stand among a
  // hook's dependencies.
  return useMemo(
    () => resolveDisplayTimezone({ role, profileTimezone, deviceTimezone: fuseauAppareil() }),
    [role, profileTimezone],
  );
}

async function fuseauDuProfil(id: string): Promise<string | null> {
  const profils = await dedupeFetch(`profiles:timezone:${id}`, () =>
    lignesAnnexes(backendClient.from('profiles').select('id, timezone').eq('id', id)),
  );
  return profils[0]?.timezone ?? null;
}
