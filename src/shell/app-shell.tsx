import { Suspense, useEffect } from 'react';
import { useAuth } from '../core/auth/auth-context';
import { ROLES_BUREAU, type AuthUser } from '../core/auth/auth-user';
import { estEspaceEleve } from '../core/parents/student-space';
import { useAppliquerLangueDuCompte, useLangueAppli, useTextesAppli } from '../l10n/shell/langue-appli';
import { pontNatif } from '../phone/pont-natif';
import { boutonPrincipal, carte } from '../ui/classes';
import { Confirmations } from '../ui/confirm';
import { Chargement } from '../ui/list-state';
import { sansRelache, surDemande } from '../ui/on-demand';
import { Alertes } from './alerts/alerts';
import { BandeauCours } from './classroom/lesson-banner';
import { CoursEssai } from './classroom/trial-lessons';
import { useAlertesAppareil } from './device/device-alerts';
import { retirerAppareil } from './device/push-token';
import { BandeauMiseAJour } from './device/update-banner';
import { ecarterSecondsAppuis } from './double-tap';
import { EnTete } from './header';
import { useNotificationsNonLues } from './notifications/unread-count';
import { ActiveProfileProvider } from './parents/active-profile-context';
import { ParentSections } from './parents/parent-sections';
import { BarreSections } from './section-bar';
import { sectionsDuRole } from './sections';
import type { ShellView } from './shell-view';
import { StudentView } from './student-view';
import { TeacherSections } from './teacher-sections';
import { useLieu } from './use-place';

const EcranNotifications = surDemande(sansRelache(() => import('./notifications/notifications-screen')));

/** Everything a signed-in user sees; built anew for another user. */
export default function AppShell({ utilisateur }: { utilisateur: AuthUser }) {
  const { id, role } = utilisateur;
  const bureau = ROLES_BUREAU.includes(role);
  const professeur = role === 'teacher';
  const t = useTextesAppli();
  const { logout } = useAuth();
  const { lieu, naviguer, ouvrir, choisir } = useLieu(utilisateur);
  const nonLues = useNotificationsNonLues(id, role);
  useAppliquerLangueDuCompte(utilisateur);
  useAlertesAppareil(id, role);
  useEffect(ecarterSecondsAppuis, []);

  useEffect(() => {
    if (bureau) return;
    const minuteur = setTimeout(EcranNotifications.precharger, 1000); // once the first screen stands
    return () => clearTimeout(minuteur);
  }, [bureau]);

  const vue: ShellView = {
    section: lieu.section,
    page: lieu.page,
    revenir: () => ouvrir(lieu.retour),
    notifications: nonLues.nombre,
  };

  function contenu() {
    if (bureau) return <CarteBureau />;
    if (lieu.section === 'notifications') {
      return (
        <Suspense fallback={<Chargement />}>
          <EcranNotifications utilisateurId={id} role={role} aller={naviguer} surLecture={nonLues.recharger} />
        </Suspense>
      );
    }
    if (professeur) return <TeacherSections professeur={utilisateur} vue={vue} />;
    if (role !== 'parent') return <StudentView vue={vue} eleve={utilisateur} />;
    return (
      <ActiveProfileProvider parentId={id} personne={lieu.personne} choisir={choisir}>
        <ParentSections utilisateur={utilisateur} vue={vue} />
      </ActiveProfileProvider>
    );
  }

  return (
    <div className="flex min-h-dvh flex-col">
      <EnTete
        utilisateur={utilisateur}
        bureau={bureau}
        ouvrirProfil={() => naviguer('/my-profile')}
        sortir={() => logout(retirerAppareil())}
      />
      {!bureau && (
        <BarreSections
          sections={sectionsDuRole(role)}
          ouverte={lieu.section}
          nonLues={nonLues.nombre}
          ouvrir={ouvrir}
        />
      )}
      <main className="mx-auto flex w-full max-w-4xl flex-1 flex-col gap-4 px-4 pt-4">
        <BandeauMiseAJour />
        {(professeur || estEspaceEleve(utilisateur)) && (
          <BandeauCours personneId={id} professeur={professeur} masque={lieu.section === 'page'} />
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
