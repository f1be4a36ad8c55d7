/*
 * Decides what a signed-in parent sees in each section: the parent's page, a choice between
 * persons, or the student space of one of them. The active profile, the open section and two local
 * states are gathered into one Famille record, and the functions of family-space judge it. Effects
 * act on the outcome: a lone space is opened, and a person missing from the list has the children
 * read again. A child reaches StudentView as a user record built from the summary.
 */
import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { AuthUser } from '../../core/auth/auth-user';
import { invalidateDedupe } from '../../core/cache/query-cache';
import { isBrowserOffline } from '../../core/offline/offline-status';
import type { ChildSummary } from '../../core/parents/parent-service';
import { estEspaceEleve } from '../../core/parents/student-space';
import { nomDe } from '../../core/people/full-name';
import { useTextesAppli } from '../../l10n/shell/langue-appli';
import { annoncer } from '../../ui/announce';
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
import { espacesAOuvrir, espaceVu, type Famille, sansEspace, seulEspace } from './family-space';
import { LigneEspace } from './space-row';

/** A parent sees the space of one child at a time, or the own one when the parent studies too. */
export function ParentSections({ utilisateur, vue }: { utilisateur: AuthUser; vue: ShellView }) {
  const t = useTextesAppli();
  const {
    activeProfileId,
    activeChild,
    children: enfants,
    childrenFailed,
    switchTo,
    refreshChildren,
  } = useActiveProfile();
  const eleve = useEleve(activeChild);
  const [accueilli, setAccueilli] = useState<ShellSection | null>(null);
  const [profilChoisi, choisirProfil] = useState(false);
  const famille: Famille = {
    parentId: utilisateur.id,
    etudie: estEspaceEleve(utilisateur),
    enfants: enfants && enfants.map(({ id }) => id),
    choisi: activeProfileId,
    section: vue.section,
    page: vue.page,
    accueilli,
    profilChoisi,
  };
  // Setting a component's own state while rendering makes React render it again at once, and the
  // condition is false by then, so this doesn't loop. If the first child arrives while 'accueil'
  // is stored, the parent's page stays in 'accueil' and the child opens in 'devoirs'.
  if (sansEspace(famille) && accueilli !== vue.section) setAccueilli(vue.section);

  const seul = seulEspace(famille);
  // The choice belongs to the shell, so it can't be changed during this render. A layout effect
  // runs before the browser paints, which spares the parent a choice with one row.
  useLayoutEffect(() => {
    if (seul) switchTo(seul);
  }, [seul, switchTo]);

  // A link may name a child that was linked after the list was read.
  const inconnu = enfants !== null && activeProfileId !== null && !activeChild && activeProfileId !== utilisateur.id;
  useEffect(() => {
    if (!inconnu) return;
    // The shared list may be a minute old, and the child newer. Without network it is all there is.
    if (navigator.onLine) invalidateDedupe(`students:children:${utilisateur.id}`);
    // Must follow the invalidation, or the old shared list could answer again. If the new list
    // lacks the person too, the dependencies are unchanged and the effect rests, provided
    // refreshChildren keeps its identity.
    refreshChildren();
  }, [inconnu, activeProfileId, utilisateur.id, refreshChildren]);

  const proches = [utilisateur.id, ...(famille.enfants ?? [])];
  const vu = espaceVu(famille);
  // Null stands for children never read. When a known list exists, a failed reading doesn't stop
  // here but adds an error line above the content.
  if (!vu) {
    const echec = isBrowserOffline() ? t.chargeAuRetour : t.enfantsErreur;
    return childrenFailed ? <LigneErreur texte={echec} recharger={refreshChildren} /> : <Chargement />;
  }
  if (vu === 'parent') return <PageDuSite chemin="/parent-dashboard" />;

  // An id that isn't among the children is the parent's own: it takes the label t.monEspace and
  // the parent's initials.
  const espaces = espacesAOuvrir(famille).map((id) => {
    const enfant = enfants?.find((un) => un.id === id);
    const { firstName, lastName } = enfant ?? utilisateur;
    return { id, nom: enfant ? nomDe(enfant) : t.monEspace, initiales: initialsOf(firstName, lastName) };
  });
  function entrer(id: string) {
    // Without a student space, the own one is this page's profile alone.
    const profilSeul = id === utilisateur.id && !famille.etudie;
    // Set at every choice, since a child chosen after the own profile must clear it; otherwise the
    // profile page would go on showing the parent. The shell's choice isn't touched for the own
    // profile: with Adam open, /my-profile shows the parent and /my-books shows Adam again.
    choisirProfil(profilSeul);
    if (!profilSeul) switchTo(id);
  }

  if (vu === 'choix') {
    return (
      <>
        {childrenFailed && <LigneErreur recharger={refreshChildren} />}
        <h1 className="text-xl font-semibold">{t.choisirEnfant}</h1>
        {espaces.map(({ id, nom, initiales }) => (
          <LigneEspace key={id} signe={initiales} nom={nom} entrer={() => entrer(id)} />
        ))}
        {vue.section === 'accueil' && <GrilleAccueil groupes={PARENT_MENU} pastilles={{}} />}
      </>
    );
  }
  // vu.de may be the parent while a child is still active, so the child's record is used just when
  // the ids match. The key makes React mount a new StudentView for another child, and no state
  // passes from one to the other.
  return (
    <>
      {childrenFailed && <LigneErreur recharger={refreshChildren} />}
      <div className="-mx-4 flex scroll-px-4 gap-2 overflow-x-auto px-4 py-1">
        {espaces.map(({ id, nom, initiales }) => (
          <Puce key={id} nom={nom} initiales={initiales} choisie={id === vu.de} choisir={() => entrer(id)} />
        ))}
      </div>
      {eleve?.id === vu.de ? (
        <StudentView key={eleve.id} vue={vue} eleve={eleve} enfant famille={proches} />
      ) : (
        <StudentView vue={vue} eleve={utilisateur} famille={proches} />
      )}
    </>
  );
}

/** The user that the pages of the student space see while a parent views a child. */
function childAsStudentUser({ id, email, firstName, lastName, gender }: Identite): AuthUser {
  // Role and permissions are set here, not taken from the parent who is signed in.
  const eleve = { role: 'student', permissions: null, country: null, alsoStudent: false } as const;
  return { id, email, firstName, lastName, gender, ...eleve };
}

type Identite = Pick<ChildSummary, 'id' | 'email' | 'firstName' | 'lastName' | 'gender'>;

/** One record for as long as nothing in it changes: hosted pages load anew for another user. */
function useEleve(enfant: Identite | null): AuthUser | null {
  // A new reading brings new objects with the same contents. useMemo compares the single values
  // instead, so the record changes when one of them does. Without a child the defaults fill in and
  // the missing id gives null.
  const { id, email = '', firstName = '', lastName = '', gender = null } = enfant ?? {};
  return useMemo(
    () => (id ? childAsStudentUser({ id, email, firstName, lastName, gender }) : null),
    [id, email, firstName, lastName, gender],
  );
}

function Puce(props: { nom: string; initiales: string; choisie: boolean; choisir: () => void }) {
  const { nom, choisie } = props;
  const puceChoisie = useRef<HTMLButtonElement>(null);
  // Nothing else on the page says whose it is, and a notice may have opened another child's space.
  useLayoutEffect(() => {
    if (!choisie) return;
    // 'nearest' moves the row no further than needed, and not at all when the chip is in full
    // view.
    puceChoisie.current?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
    // A chip that has the focus was most likely just pressed, and a screen reader already speaks
    // for it.
    if (document.activeElement !== puceChoisie.current) annoncer(nom);
  }, [choisie, nom]);
  return (
    <button
      ref={puceChoisie}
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
