import { useEffect, useMemo } from 'react';
import type { AuthUser } from '../../core/auth/auth-user';
import { invalidateDedupe } from '../../core/cache/query-cache';
import { estEspaceEleve } from '../../core/parents/student-space';
import type { ChildSummary } from '../../core/parents/parent-service';
import { useTextesAppli } from '../../l10n/shell/langue-appli';
import { puce } from '../../ui/classes';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { GrilleAccueil } from '../home/home-grid';
import { PARENT_MENU } from '../home/menus';
import { initialsOf } from '../initials';
import { HostedPageScreen } from '../pages/hosted-page-screen';
import { PageDuSite } from '../pages/page-host';
import { PERSONNE_MOI } from '../place';
import { StudentView } from '../student-view';
import type { ShellView } from '../shell-view';
import { useEnfants } from './active-profile-context';

interface Props {
  utilisateur: AuthUser;
  vue: ShellView;
  personne: string | null;
  choisir: (personne: string) => void;
}

/** A parent sees the space of one child at a time, or the own one when the parent studies too. */
export function ParentSections({ utilisateur, vue, personne: choisie, choisir }: Props) {
  const t = useTextesAppli();
  const etudie = estEspaceEleve(utilisateur);
  const { donnees: enfants, erreur, recharger } = useEnfants(utilisateur);

  // With one space alone there is nothing to choose.
  const personne = choisie ?? (enfants && espaceUnique(enfants, etudie));
  useEffect(() => {
    if (personne !== null && personne !== choisie) choisir(personne);
  }, [personne, choisie, choisir]);

  const enfant = enfants?.find(({ id }) => id === personne);
  // One record for as long as the child is the same: hosted pages load anew for another user.
  const eleve = useMemo(() => enfant && childAsStudentUser(enfant), [enfant]);

  // A link may name a child that was linked after the list was read.
  const inconnue = enfants !== null && !enfant && personne !== null && personne !== PERSONNE_MOI ? personne : null;
  useEffect(() => {
    if (!inconnue) return;
    // The shared list may be a minute old, and the child newer. Without network it is all there is.
    if (navigator.onLine) invalidateDedupe(`students:children:${utilisateur.id}`);
    recharger();
  }, [inconnue, utilisateur.id, recharger]);

  if (vue.section === 'page' && vue.page === '/parent-dashboard') {
    return <HostedPageScreen chemin={vue.page} revenir={vue.revenir} />;
  }
  if (!enfants) return erreur ? <LigneErreur texte={t.enfantsErreur} /> : <Chargement />;
  if (enfants.length === 0 && !etudie) return <PageDuSite chemin="/parent-dashboard" />;

  return (
    <>
      {erreur && <LigneErreur />}
      <div className="-mx-4 flex gap-2 overflow-x-auto px-4 py-1">
        {etudie && (
          <Puce
            nom={t.monEspace}
            initiales={initialsOf(utilisateur.firstName, utilisateur.lastName)}
            choisie={personne === PERSONNE_MOI}
            choisir={() => choisir(PERSONNE_MOI)}
          />
        )}
        {enfants.map((e) => (
          <Puce
            key={e.id}
            nom={`${e.firstName} ${e.lastName}`}
            initiales={initialsOf(e.firstName, e.lastName)}
            choisie={e.id === personne}
            choisir={() => choisir(e.id)}
          />
        ))}
      </div>
      {eleve ? (
        <StudentView key={eleve.id} vue={vue} eleve={eleve} enfant parent />
      ) : personne === PERSONNE_MOI && etudie ? (
        <StudentView vue={vue} eleve={utilisateur} parent />
      ) : (
        <>
          <h1 className="py-2 text-muted">{t.choisirEnfant}</h1>
          {vue.section === 'accueil' && <GrilleAccueil groupes={PARENT_MENU} pastilles={{}} />}
        </>
      )}
    </>
  );
}

function espaceUnique(enfants: ChildSummary[], etudie: boolean): string | null {
  if (etudie) return enfants.length === 0 ? PERSONNE_MOI : null;
  return enfants.length === 1 ? enfants[0]!.id : null;
}

/** The user that the pages of the student space see while a parent views a child. */
export function childAsStudentUser({ id, email, firstName, lastName, gender }: ChildSummary): AuthUser {
  return {
    id,
    email,
    firstName,
    lastName,
    gender,
    role: 'student',
    permissions: null,
    country: null,
    alsoStudent: false,
  };
}

function Puce(props: { nom: string; initiales: string; choisie: boolean; choisir: () => void }) {
  return (
    <button
      type="button"
      aria-pressed={props.choisie}
      onClick={props.choisir}
      className={`${puce} ${props.choisie ? 'actif' : ''} shrink-0 ps-1.5`}
    >
      <span
        aria-hidden
        className={`grid size-8 place-items-center rounded-full text-xs ${props.choisie ? 'bg-white/20' : 'bg-blue-soft text-blue-ink'}`}
      >
        {props.initiales}
      </span>
      <bdi>{props.nom}</bdi>
    </button>
  );
}
