import { useCallback, useEffect, useState } from 'react';
import { backendClient } from '../core/backend-client';
import { keepValue, storedValue } from '../core/cache/query-cache';
import type { Row } from '../core/client/database';
import { useLangueAppli } from './shell/langue-appli';
import { localizeSubject, type ManagedSubject } from './subjects';

function mapManagedSubject(row: Row<'managed_subjects'>): ManagedSubject {
  return {
    id: row.id,
    key: row.key,
    nameFr: row.name_fr ?? '',
    nameEn: row.name_en ?? '',
    nameAr: row.name_ar ?? '',
    nameRu: row.name_ru ?? '',
    nameEs: row.name_es ?? '',
    durationMin: row.duration_min ?? 30,
    sortOrder: row.sort_order ?? 0,
    isActive: row.is_active === true,
    createdAt: row.created_at,
  };
}

/** The whole catalogue in its order, or null when it could not be read. */
export async function fetchSubjects(): Promise<ManagedSubject[] | null> {
  const { data, error } = await backendClient
    .from('managed_subjects')
    .select('*')
    .order('sort_order', { ascending: true })
    .order('name_fr', { ascending: true });
  return error ? null : data.map(mapManagedSubject);
}

let chargement: Promise<ManagedSubject[]> | null = null;
let catalogue: ManagedSubject[] | undefined;

const KEY = 'managed-subjects';
/** What was read last, also before the app was closed: labels stand from the first draw on. */
const connu = () => (catalogue ??= storedValue<ManagedSubject[]>((key) => key === KEY)) ?? [];

/** One read for the whole app. A failed one answers with no subjects and is forgotten, so that the next screen reads again. */
export function loadSubjectsOnce(): Promise<ManagedSubject[]> {
  chargement ??= fetchSubjects()
    .catch(() => null)
    .then((lu) => {
      if (lu) keepValue(KEY, (catalogue = lu));
      else chargement = null;
      return lu ?? [];
    });
  return chargement;
}

/** Gives the label of a stored subject; the screen is drawn again when the catalogue arrives. */
export function useSubjectLabel(): (text: string | null | undefined) => string {
  const langue = useLangueAppli();
  const [subjects, setSubjects] = useState(connu);
  useEffect(() => {
    let affiche = true;
    void loadSubjectsOnce().then((lus) => {
      if (affiche && lus.length > 0) setSubjects(lus);
    });
    return () => {
      affiche = false;
    };
  }, []);
  return useCallback((text) => localizeSubject(text, langue, subjects), [langue, subjects]);
}
