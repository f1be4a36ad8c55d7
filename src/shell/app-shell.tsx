/*
 * Builds the frame around everything a signed-in user sees: header, section bar, banners, the
 * current screen, and the alerts and confirmations on top. The place the user is at comes from
 * useLieu; the frame derives from it the title, the back behaviour and the view handed to the
 * screens, which change it again through the functions from the same hook. The role then decides
 * which screens fill the middle, and office users get just a card that leads to their site.
 */
import { Suspense, useEffect } from 'react';
import { useAuth } from '../core/auth/auth-context';
import { ROLES_BUREAU, type AuthUser } from '../core/auth/auth-user';
import { signedInCode } from '../core/auth/sign-in';
import { estEspaceEleve } from '../core/parents/student-space';
import { nomDe } from '../core/people/full-name';
import { useLangueAppli, useTextesAppli } from '../l10n/shell/langue-appli';
import { direManque, useAppliquerLangueDuCompte } from '../l10n/shell/langue-du-compte';
import { surRetour } from '../phone/back-key';
import { pontNatif } from '../phone/pont-natif';
import { ouvrirLesLiens } from '../phone/stored-links';
import { Annonces } from '../ui/announce';
import { boutonPrincipal, carte } from '../ui/classes';
import { Confirmations } from '../ui/confirm';
import { PartieAttendue } from '../ui/list-state';
import { surDemande } from '../ui/on-demand';
import { useTelephone } from '../ui/screen-width';
import { Alertes } from './alerts/alerts';
import { BandeauCours } from './classroom/lesson-banner';
import { CoursEssai } from './classroom/trial-lessons';
import { retirerAppareil, useAlertesAppareil } from './device/device-alerts';
import { BandeauMiseAJour } from './device/update-banner';
import { ecarterSecondsAppuis } from './double-tap';
import { EnTete } from './header';
import { menuLabelFor } from './home/menus';
import { useNotificationsNonLues } from './notifications/unread-count';
import { BarreRetour } from './pages/way-back';
import { ActiveProfileProvider } from './parents/active-profile-context';
import { ParentSections } from './parents/parent-sections';
import { BarreSections } from './section-bar';
import { SECTIONS_A_LIRE, SECTIONS_HORS_TELEPHONE, sectionsDuRole } from './sections';
import type { ShellView } from './shell-view';
import { StudentView } from './student-view';
import { TeacherSections } from './teacher-sections';
import { useLieu } from './use-place';

/**
 * Loaded by a dynamic import, so its code stays out of the first load; the shell fetches it ahead
 * of time through precharger.
 */
const EcranNotifications = surDemande(() => import('./notifications/notifications-screen'));

const NOM_APPLI = 'Nuvrel';

/** Everything a signed-in user sees; built anew for another user. */
export default function AppShell({ utilisateur }: { utilisateur: AuthUser }) {
  const { id, role } = utilisateur;
  // Office roles get neither the section bar nor the screens, so much of what follows depends on
  // this flag.
  const bureau = ROLES_BUREAU.includes(role);
  const professeur = role === 'teacher';
  const t = useTextesAppli();
  const langue = useLangueAppli();
  const { logout } = useAuth();
  const { lieu, naviguer, ouvrir, choisir } = useLieu(utilisateur);
  // One count serves the section bar and the screens; the notifications screen gets recharger to
  // refresh it after reading.
  const nonLues = useNotificationsNonLues(id, role);
  useAppliquerLangueDuCompte(utilisateur);
  useAlertesAppareil(utilisateur);
  // The function is itself the effect: it runs once when the shell mounts, and whatever it returns
  // is used as the cleanup.
  useEffect(ecarterSecondsAppuis, []);
  // `void` drops the promise, because an effect may return only a cleanup function or nothing.
  useEffect(() => void signedInCode().catch(direManque), []);
  useEffect(ouvrirLesLiens, []);

  useEffect(() => {
    // The office never reaches the notifications screen, so nothing is fetched for it.
    if (bureau) return;
    const minuteur = setTimeout(EcranNotifications.precharger, 1000); // once the first screen stands
    return () => clearTimeout(minuteur);
  }, [bureau]);

  const vue: ShellView = { section: lieu.section, page: lieu.page, focus: lieu.focus, notifications: nonLues.nombre };

  // A section that the phone's bar lacks is seen there like a page: opened from the home, with a way back.
  const telephone = useTelephone();
  // For example, a section in SECTIONS_HORS_TELEPHONE counts as a page on a phone but as an
  // ordinary section on a wide screen. The flag then adds the way back, marks the home section in
  // the bar, and changes what the back key does.
  const enPage = !bureau && (lieu.section === 'page' || (telephone && SECTIONS_HORS_TELEPHONE.has(lieu.section)));
  const titrePage = lieu.page ? menuLabelFor(lieu.page, langue) : t.sections[lieu.section];

  // Has no dependency list on purpose of the closure: it registers anew after every render, so the
  // handler sees the current place. With an empty list it would keep going back from the first
  // one.
  useEffect(() =>
    surRetour(() => {
      // A page returns to where it was opened from, any other section to the home. Only at home
      // does the handler answer false, having nowhere left to go.
      if (enPage) ouvrir(lieu.retour);
      else if (lieu.section !== 'accueil') ouvrir('accueil');
      else return false;
      return true;
    }),
  );

  useEffect(() => {
    // `||` rather than `??`, so that an empty label also falls back to the name of the home
    // section.
    document.title = [titrePage || t.sections.accueil, NOM_APPLI].join(' – ');
    // Runs before each new title and when the shell goes away, so no section name remains in the
    // title after signing out.
    return () => {
      document.title = NOM_APPLI;
    };
  }, [titrePage, t]);

  // The order of the tests matters. The office is sorted out first, and notifications come before
  // the split by role because teachers, students and parents share that screen. Whoever is then
  // neither teacher nor parent gets the student view.
  function contenu() {
    if (bureau) return <CarteBureau />;
    if (lieu.section === 'notifications') {
      return (
        <Suspense fallback={<PartieAttendue />}>
          <EcranNotifications lecteur={utilisateur} aller={naviguer} surLecture={nonLues.recharger} />
        </Suspense>
      );
    }
    if (professeur) return <TeacherSections professeur={utilisateur} vue={vue} />;
    if (role !== 'parent') return <StudentView vue={vue} eleve={utilisateur} />;
    // Only parents need the provider: it carries whose space is open, taken from the place, and
    // the function that changes it.
    return (
      <ActiveProfileProvider parentId={id} personne={lieu.personne} choisir={choisir}>
        <ParentSections utilisateur={utilisateur} vue={vue} />
      </ActiveProfileProvider>
    );
  }

  return (
    <div className="flex min-h-dvh flex-col">
      <Annonces />
      <div aria-hidden className="fixed inset-x-0 top-0 z-10 h-[env(safe-area-inset-top)] bg-surface" />
      <EnTete
        utilisateur={utilisateur}
        bureau={bureau}
        fixe={!enPage}
        ouvrirProfil={() => naviguer('/my-profile')}
        sortir={() => logout(retirerAppareil())}
      />
      {!bureau && (
        <BarreSections
          sections={sectionsDuRole(role)}
          ouverte={enPage ? 'accueil' : lieu.section}
          nonLues={nonLues.nombre}
          ouvrir={ouvrir}
        />
      )}
      <main
        className={`@container mx-auto flex w-full flex-1 flex-col gap-4 px-4 pt-4 ${SECTIONS_A_LIRE.has(lieu.section) ? 'max-w-2xl' : 'max-w-4xl'}`}
      >
        {enPage && <BarreRetour titre={titrePage} revenir={() => ouvrir(lieu.retour)} />}
        <BandeauMiseAJour />
        {(professeur || estEspaceEleve(utilisateur)) && (
          <BandeauCours
            nom={lieu.personne && lieu.personne !== id ? nomDe(utilisateur) : null}
            personneId={id}
            professeur={professeur}
            masque={lieu.section === 'page'}
            compact={lieu.section !== 'accueil'}
          />
        )}
        {professeur && (lieu.section === 'accueil' || lieu.section === 'planning') && <CoursEssai />}
        {contenu()}
      </main>
      <footer className="px-4 pt-6 pb-24 text-center text-xs text-muted">{t.version(pontNatif.version())}</footer>
      <Alertes />
      <Confirmations />
    </div>
  );
}

/** The office works on its own site. */
function CarteBureau() {
  // The site's paths begin with the language, so a user reading French is sent to /fr/dashboard.
  const t = useTextesAppli();
  const langue = useLangueAppli();
  return (
    <section className={`${carte} flex flex-col gap-4 p-5`}>
      <div>
        <h1 className="text-xl font-semibold">{t.bureauTitre}</h1>
        <p className="mt-1 text-muted">{t.bureauTexte}</p>
      </div>
      <button type="button" onClick={() => pontNatif.ouvrirSite(`/${langue}/dashboard`)} className={boutonPrincipal}>
        {t.bureauBouton}
      </button>
    </section>
  );
}
