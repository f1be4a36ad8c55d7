/*
 * Shows a teacher's students with a search field and lets one be picked. The list has no selection
 * of its own: it passes the tapped student to its caller. The form field built on it switches
 * between that list and the chosen name, and the parent holds the chosen id. Loading and errors
 * arrive from outside in `etat`, while the search text is local to the list.
 */
import { type ReactNode, useState } from 'react';
import { nomDe } from '../../core/people/full-name';
import type { TeacherStudent } from '../../core/sessions/sessions-service';
import { matchesSearch } from '../../core/text/search-match';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { boutonTexte, carte, ligne } from '../../ui/classes';
import { Initiale } from '../../ui/initial';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { ChampRecherche } from '../../ui/search-field';
import { Suite } from '../../ui/sequence';
import type { EtatDonnees } from '../../ui/use-donnees';
import { SEND_FILES_TEXTS } from './send-files-texts';

/**
 * The few fields that the list reads. `ListeEleves` is generic over it, so that `choisir` and
 * `remarque` get the caller's richer type.
 */
type Eleve = Pick<TeacherStudent, 'id' | 'firstName' | 'lastName' | 'email' | 'subjects'>;

interface ListeProps<E> {
  etat: EtatDonnees<E[]>;
  choisir: (eleve: E) => void;
  /** Below a name, before the subjects. */
  remarque?: (eleve: E) => ReactNode;
  /** See `Formulaire`. */
  name?: string;
}

const nomOuEmail = (eleve: Eleve) => nomDe(eleve) || eleve.email;

/** A teacher's students, to look up and choose one. */
export function ListeEleves<E extends Eleve>({ etat, choisir, remarque, name }: ListeProps<E>) {
  const { donnees, erreur, recharger } = etat;
  const t = textPicker(SEND_FILES_TEXTS, useLangueAppli());
  const matiere = useSubjectLabel();
  const [recherche, setRecherche] = useState('');
  // Null counts as empty here, so no matches can also mean that nothing has loaded; the messages
  // below test `donnees` as well.
  const trouves = (donnees ?? []).filter(({ firstName, lastName, email }) =>
    matchesSearch(recherche, [firstName, lastName, email]),
  );
  // An error doesn't hide students that are already there, as the two are tested apart. With five
  // students and no match the text is `aucunTrouve`, with no students at all `aucunEleve`.
  return (
    <div className="flex flex-col gap-2">
      <ChampRecherche
        name={name}
        trouves={donnees && trouves.length}
        libelle={t.chercher}
        value={recherche}
        onChange={(e) => setRecherche(e.target.value)}
      />
      {erreur && <LigneErreur recharger={recharger} />}
      {!donnees && !erreur && <Chargement />}
      {donnees && trouves.length === 0 && (
        <p className="py-2 text-muted">{donnees.length > 0 ? t.aucunTrouve : t.aucunEleve}</p>
      )}
      {trouves.length > 0 && (
        <ul className={`${carte} max-h-64 divide-y divide-line overflow-y-auto`}>
          {trouves.map((eleve) => (
            <li key={eleve.id}>
              <button type="button" onClick={() => choisir(eleve)} className={`${ligne} -outline-offset-3`}>
                <Initiale nom={nomOuEmail(eleve)} />
                <span className="min-w-0">
                  <b className="block">
                    <bdi>{nomOuEmail(eleve)}</bdi>
                  </b>
                  <Suite parties={[remarque?.(eleve), ...eleve.subjects.map(matiere)]} className="text-sm text-muted" />
                </span>
              </button>
            </li>
          ))}
        </ul>
      )}
    </div>
  );
}

interface ChoixProps {
  etat: EtatDonnees<TeacherStudent[]>;
  /** An id; empty for none. */
  choisi: string;
  /**
   * Gets an empty string when the choice is taken back.
   */
  choisir: (id: string) => void;
}

/** The student that a form is for. */
export function ChoixEleve({ etat, choisi, choisir }: ChoixProps) {
  const t = textPicker(SEND_FILES_TEXTS, useLangueAppli());
  // Undefined while the students load or if the chosen one has left the list. A dash then stands
  // for the name, but the id stays chosen until the button clears it.
  const eleve = etat.donnees?.find(({ id }) => id === choisi);
  const nom = eleve ? nomOuEmail(eleve) : '—';
  // Choosing unmounts the list, so its search text is empty when it comes back.
  return (
    <div className="flex flex-col gap-1.5">
      <h3 className="text-sm font-semibold">{t.eleve}</h3>
      {choisi ? (
        <div className="flex flex-wrap items-center gap-3">
          <Initiale nom={nom} />
          <b className="flex-1 basis-24">
            <bdi>{nom}</bdi>
          </b>
          <button type="button" onClick={() => choisir('')} className={boutonTexte}>
            {t.changer}
          </button>
        </div>
      ) : (
        <ListeEleves name="eleve" etat={etat} choisir={({ id }) => choisir(id)} />
      )}
    </div>
  );
}
