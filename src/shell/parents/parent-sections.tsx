import { useEffect, useLayoutEffect, useMemo, useState } from 'react';
import type { AuthUser } from '../../core/auth/auth-user';
import { invalidateDedupe } from '../../core/cache/query-cache';
import type { ChildSummary } from '../../core/parents/parent-service';
import { estEspaceEleve } from '../../core/parents/student-space';
import { nomDe } from '../../core/people/full-name';
import { useTextesAppli } from '../../l10n/shell/langue-appli';
import { puce } from '../../ui/classes';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { GrilleAccueil } from '../home/home-grid';
import { PARENT_MENU } from '../home/menus';
import { initialsOf } from '../initials';
import { PageDuSite } from '../pages/page-host';
import type { ShellSection } from '../sections';
import type { ShellView } from '../shell-view';
import { StudentView } from '../student-view';
import { useActiveProfile } from './active-profile-context';
import { LigneEspace } from './space-row';

/** A parent sees the space of one child at a time, or the own one when the parent studies too. */
export function ParentSections({ utilisateur, vue }: { utilisateur: AuthUser; vue: ShellView }) {
  const t = useTextesAppli();
  const etudie = estEspaceEleve(utilisateur);
  const {
    activeProfileId,
    activeChild,
    children: enfants,
    childrenFailed,
    switchTo,
    refreshChildren,
  } = useActiveProfile();
  const eleve = useEleve(activeChild);

  // Without a child, the parent's page stands in every section. It stays there when the first child is linked: the
  // parent may be filling in its form.
  const [accueilli, setAccueilli] = useState<ShellSection | null>(null);
  const sansEspace = enfants?.length === 0 && !etudie;
  if (sansEspace && accueilli !== vue.section) setAccueilli(vue.section);
  const chezLeParent = sansEspace || (activeProfileId === null && accueilli === vue.section);

  // With one space alone there is nothing to choose.
  const espaces = [...(etudie ? [utilisateur] : []), ...(enfants ?? [])];
  const seul = enfants && !chezLeParent && activeProfileId === null && espaces.length === 1 ? espaces[0]!.id : null;
  useLayoutEffect(() => {
    if (seul) switchTo(seul);
  }, [seul, switchTo]);

  // A link may name a child that was linked after the list was read.
  const inconnu = enfants !== null && activeProfileId !== null && !activeChild && activeProfileId !== utilisateur.id;
  useEffect(() => {
    if (!inconnu) return;
    // The shared list may be a minute old, and the child newer. Without network it is all there is.
    if (navigator.onLine) invalidateDedupe(`students:children:${utilisateur.id}`);
    refreshChildren();
  }, [inconnu, activeProfileId, utilisateur.id, refreshChildren]);

  // Everybody has a profile, also a parent without a student space. That choice is the page's alone.
  const [profilChoisi, choisirProfil] = useState(false);
  const avecProfil = vue.page === '/my-profile' && !etudie;
  const sonProfil = avecProfil && (profilChoisi || enfants?.length === 0);
  function entrer(espace: AuthUser | ChildSummary) {
    choisirProfil(avecProfil && espace === utilisateur);
    if (!avecProfil || espace !== utilisateur) switchTo(espace.id);
  }

  if (vue.section === 'page' && vue.page === '/parent-dashboard') return <PageDuSite chemin={vue.page} />;
  if (!enfants)
    return childrenFailed ? <LigneErreur texte={t.enfantsErreur} recharger={refreshChildren} /> : <Chargement />;
  if (chezLeParent && !sonProfil) return <PageDuSite chemin="/parent-dashboard" />;

  const aChoisir = avecProfil ? [utilisateur, ...enfants] : espaces;
  const nomDEspace = (espace: AuthUser | ChildSummary) => (espace === utilisateur ? t.monEspace : nomDe(espace));
  if (!sonProfil && !eleve && !(etudie && activeProfileId === utilisateur.id)) {
    return (
      <>
        {childrenFailed && <LigneErreur recharger={refreshChildren} />}
        <h1 className="text-xl font-semibold">{t.choisirEnfant}</h1>
        {aChoisir.map((espace) => (
          <LigneEspace
            key={espace.id}
            signe={initialsOf(espace.firstName, espace.lastName)}
            nom={nomDEspace(espace)}
            entrer={() => entrer(espace)}
          />
        ))}
        {vue.section === 'accueil' && <GrilleAccueil groupes={PARENT_MENU} pastilles={{}} />}
      </>
    );
  }
  return (
    <>
      {childrenFailed && <LigneErreur recharger={refreshChildren} />}
      <div className="-mx-4 flex gap-2 overflow-x-auto px-4 py-1">
        {aChoisir.map((espace) => (
          <Puce
            key={espace.id}
            nom={nomDEspace(espace)}
            initiales={initialsOf(espace.firstName, espace.lastName)}
            choisie={sonProfil ? espace === utilisateur : espace.id === activeProfileId}
            choisir={() => entrer(espace)}
          />
        ))}
      </div>
      {eleve && !sonProfil ? (
        <StudentView key={eleve.id} vue={vue} eleve={eleve} enfant parent />
      ) : (
        <StudentView vue={vue} eleve={utilisateur} parent />
      )}
    </>
  );
}

/** The user that the pages of the student space see while a parent views a child. */
function childAsStudentUser({ id, email, firstName, lastName, gender }: Identite): AuthUser {
  const eleve = { role: 'student', permissions: null, country: null, alsoStudent: false } as const;
  return { id, email, firstName, lastName, gender, ...eleve };
}

type Identite = Pick<ChildSummary, 'id' | 'email' | 'firstName' | 'lastName' | 'gender'>;

/** One record for as long as nothing in it changes: hosted pages load anew for another user. */
function useEleve(enfant: Identite | null): AuthUser | null {
  const { id, email = '', firstName = '', lastName = '', gender = null } = enfant ?? {};
  return useMemo(
    () => (id ? childAsStudentUser({ id, email, firstName, lastName, gender }) : null),
    [id, email, firstName, lastName, gender],
  );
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
