/*
 * Shows a user's file number, name and role, then tabs for personal data, security and
 * notifications, and a calendar link for those outside the office. BasicProfile reads the profile
 * and holds both the open tab and what was typed; PersonalCard edits and saves through them. Typed
 * fields are kept apart from the profile, together with the profile as it was when typing began. A
 * save can thus tell what the user changed from what changed elsewhere meanwhile. Language has its
 * own card and takes no part in that save.
 */
import { Globe, Lock, User } from 'lucide-react';
import { useState } from 'react';
import type { AuthUser } from '../../core/auth/auth-user';
import { estDuBureau } from '../../core/auth/auth-user';
import { storedUserId } from '../../core/client/stored-sign-in';
import { fullName, nomDe } from '../../core/people/full-name';
import { contactZoomVisible } from '../../core/people/zoom-contact';
import { LANGUES_APPLI, NOMS_LANGUES, textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useLang } from '../../l10n/site/lang-provider';
import { Badge } from '../../ui/badge';
import { BoutonOccupe } from '../../ui/busy-button';
import { SectionCard } from '../../ui/cards';
import { Puces } from '../../ui/choice';
import { carte } from '../../ui/classes';
import { Champ } from '../../ui/field';
import { Formulaire } from '../../ui/form';
import { GlypheProfil } from '../../ui/glyphs';
import { EtatListe } from '../../ui/list-state';
import { PageHeader } from '../../ui/page-header';
import { Onglets } from '../../ui/tabs';
import { useDonnees, type EtatDonnees } from '../../ui/use-donnees';
import { useEnvoi } from '../../ui/use-envoi';
import { CalendarLinkCard } from '../calendar/calendar-card';
import { NotificationPrefsCard } from '../notifications/preferences-card';
import { PushToggle } from '../notifications/push-toggle';
import { PasswordCard } from '../security/password-card';
import { TwoFactorCard } from '../security/two-factor-card';
import { FILE_NUMBER_LABEL, formatDossierNo } from './file-number';
import { changesOf, fetchProfile, saveProfile, type Profile, type ProfileSettings } from './profile-service';
import { PROFILE_TEXTS } from './profile-texts';

type Onglet = 'profile' | 'security' | 'notifications';

/**
 * A field that is missing was never touched, while an empty string means that the user cleared it.
 */
interface Saisie {
  /** The fields that were typed in; all others follow the profile. */
  champs: Partial<Record<keyof ProfileSettings, string>>;
  /** What stood there when the user began to type. */
  avant: Profile | null;
}

/**
 * Shared as the start and as the state after a save. It must not be changed in place; typing
 * builds a new object each time.
 */
const RIEN_SAISI: Saisie = { champs: {}, avant: null };

/** The profile of everybody but teachers. For a child that a parent views, what belongs to the parent's sign-in is left out. */
export function BasicProfile({ user }: { user: AuthUser }) {
  const langue = useLangueAppli();
  const { t: site } = useLang();
  const t = PROFILE_TEXTS[langue];
  const etat = useDonnees(() => fetchProfile(user), [user.id], ['profiles']);
  const profil = etat.donnees;
  const [onglet, setOnglet] = useState<Onglet>('profile');
  const [saisie, setSaisie] = useState(RIEN_SAISI);
  // Compares the profile on view with the sign-in stored on this device. It is false when a parent
  // looks at a child, and then the security tab, the language and the push switch are missing.
  const sien = user.id === storedUserId();
  // What follows the form stands from where it will stay.
  const lu = profil !== null || etat.erreur;
  // The dots hold the line's place during the first read. Afterwards an empty result removes the
  // line.
  const dossier = lu ? formatDossierNo(profil?.dossier_no) : '…';
  // Only these two roles have a translated name here; any other is shown as it is stored.
  const role = user.role === 'student' || user.role === 'parent' ? site(`role.${user.role}`) : user.role;
  const onglets = [
    { cle: 'profile' as const, texte: t.tabProfile },
    ...(sien ? [{ cle: 'security' as const, texte: t.tabSecurity }] : []),
    { cle: 'notifications' as const, texte: t.tabNotifications },
  ];

  // Until the profile is read, or if it can't be, the name and email come from the signed-in
  // user's data, so the head of the page is never blank for want of an answer. An empty email in
  // the profile falls back in the same way.
  return (
    <>
      <PageHeader
        kicker={site('stu.pay.kicker')}
        title={site('stu.prof.title')}
        subtitle={site('stu.prof.subtitle')}
        icon={GlypheProfil}
      />
      <section className={`${carte} flex flex-col gap-1 p-4`}>
        {dossier && (
          <p className="text-sm text-muted">
            {textPicker(FILE_NUMBER_LABEL, langue)} <bdi>{dossier}</bdi>
          </p>
        )}
        <p className="font-semibold">
          <bdi>{profil ? fullName(profil.first_name, profil.last_name) : nomDe(user)}</bdi>
        </p>
        <p className="break-words text-muted">
          <bdi>{profil?.email || user.email}</bdi>
        </p>
        <p className="mt-1 flex flex-wrap gap-2">
          <Badge color="blue">{role}</Badge>
          <Badge color="success">{t.activeAccount}</Badge>
        </p>
      </section>
      <div data-tutorial="profile-tabs">
        <Onglets libelle={site('stu.prof.title')} onglets={onglets} ouvert={onglet} ouvrir={setOnglet}>
          <div className="flex flex-col gap-4 pt-4">
            {onglet === 'profile' && (
              <>
                <PersonalCard user={user} etat={etat} sien={sien} saisie={saisie} saisir={setSaisie} />
                {sien && lu && <LanguageCard user={user} />}
              </>
            )}
            {onglet === 'security' && (
              <>
                <TwoFactorCard user={user} />
                <PasswordCard />
              </>
            )}
            {onglet === 'notifications' && (
              <>
                {sien && <PushToggle user={user} />}
                <NotificationPrefsCard user={user} />
              </>
            )}
          </div>
        </Onglets>
      </div>
      {lu && !estDuBureau(user.role) && <CalendarLinkCard user={user} />}
    </>
  );
}

interface PersonalProps {
  user: AuthUser;
  etat: EtatDonnees<Profile>;
  sien: boolean;
  /** Outlives a look at another tab. */
  saisie: Saisie;
  /**
   * Replaces the whole entry and merges nothing, so a caller has to pass on the fields already
   * typed.
   */
  saisir: (saisie: Saisie) => void;
}

function PersonalCard({ user, etat, sien, saisie, saisir }: PersonalProps) {
  const { champs, avant } = saisie;
  const { t: site } = useLang();
  const t = PROFILE_TEXTS[useLangueAppli()];
  const envoi = useEnvoi();
  const profil = etat.donnees;
  const zoomVisible = contactZoomVisible();
  // Three conditions together: the contact may be shown, the profile is the user's own, and the
  // user is a student. If only the first holds, the address appears as a line to read, with a
  // hint.
  const zoomModifiable = zoomVisible && sien && user.role === 'student';

  // Gives a field its name, value and change handler. The typed text comes first, even when empty:
  // clearing a phone number leaves the field blank and doesn't bring the saved number back.
  // Untouched fields follow the profile, also when it is read anew.
  const champ = (name: keyof ProfileSettings) => ({
    name,
    value: champs[name] ?? profil?.[name] ?? '',
    onChange: (e: { target: { value: string } }) => {
      // The profile is remembered at the first change only. Later ones keep that copy, even if a
      // reload has brought newer values, because it is what the user saw on starting.
      saisir({ champs: { ...champs, [name]: e.target.value }, avant: avant ?? profil });
    },
  });

  // Compares what was typed with the profile from the start of typing and sends only the changes.
  // If there are none, it reports success without a request.
  async function enregistrer() {
    const depart = avant ?? profil!;
    const changes = changesOf(depart, champs);
    // The written profile is put in place before the typed text is dropped, so fields that fall
    // back to the profile already find the new values.
    const oublier = (ecrit: Profile) => {
      etat.anticiper(ecrit);
      saisir(RIEN_SAISI);
    };
    await envoi.envoyer(
      async () => (Object.keys(changes).length > 0 ? saveProfile(depart, changes) : { success: true as const }),
      {
        dit: site('stu.prof.saved'),
        // The changes are laid over the profile on display, not over the older copy, so a field
        // that was updated elsewhere meanwhile keeps its newer value here.
        reussi: () => oublier({ ...profil!, ...changes }),
        // A failure without "now" is an ordinary error and gives its own text. With "now",
        // somebody changed the profile in between, and the message lists the present values of
        // those fields that the user is changing too. If the phone was 01 at the start and is 02
        // now, it names 02; a field that is now empty appears as a dash, and one that didn't move
        // is left out.
        echec: (echec) => {
          if (!('now' in echec)) return echec.error;
          const { now } = echec;
          const noms = Object.keys(changes) as (keyof ProfileSettings)[];
          return t.changed(noms.flatMap((nom) => (now[nom] === depart[nom] ? [] : now[nom] || '—')).join(', '));
        },
        // What was typed stays in the fields and only the starting point moves, so the next save
        // is compared with the values just reported.
        entreTemps: (now) => saisir({ champs, avant: now }), // a second tap then means it
      },
    );
  }

  // The fieldset locks every field during a save. Text typed in that time would be lost, since
  // success empties the whole entry.
  return (
    <SectionCard title={site('stu.prof.subtitle')} icon={User}>
      <EtatListe etat={etat}>
        <Formulaire envoyer={enregistrer}>
          <fieldset disabled={envoi.occupe} className="flex min-w-0 flex-col gap-4">
            <p className="flex items-center gap-2 text-sm font-semibold text-muted">
              <Lock className="size-4" />
              {t.managedByOffice}
            </p>
            <dl className="grid grid-cols-[auto_minmax(0,1fr)] gap-x-4 gap-y-1 @max-[16rem]:grid-cols-1">
              <Ligne nom={site('stu.prof.firstName')} valeur={profil?.first_name} />
              <Ligne nom={site('stu.prof.lastName')} valeur={profil?.last_name} />
              <Ligne nom={site('stu.prof.email')} valeur={profil?.email} />
              {zoomVisible && !zoomModifiable && (
                <Ligne nom={site('stu.prof.zoom')} valeur={profil?.zoom_email || t.notSet} />
              )}
            </dl>
            {zoomVisible && !zoomModifiable && (
              <p className="text-sm text-muted">
                <Badge>Lecture seule</Badge> {t.zoomHintOther}
              </p>
            )}
            {zoomModifiable && (
              <Champ
                {...champ('zoom_email')}
                type="email"
                libelle={site('stu.prof.zoom')}
                placeholder={t.notSet}
                aide={t.zoomHintStudent}
              />
            )}
            <p className="text-sm font-semibold text-muted">Modifiable</p>
            <Champ {...champ('phone')} type="tel" libelle={site('stu.prof.phone')} placeholder="+33 ..." />
            <Champ {...champ('country')} libelle={site('stu.prof.country')} placeholder="FR / MA / DZ ..." />
            <Champ {...champ('nationality')} libelle={site('stu.prof.nationality')} />
            {envoi.message}
            <BoutonOccupe occupe={envoi.occupe} texte={site('btn.save')} texteOccupe={site('btn.loading')} />
          </fieldset>
        </Formulaire>
      </EtatListe>
    </SectionCard>
  );
}

/**
 * An empty string becomes a dash just like a missing value. The bdi element keeps an email or a
 * Latin name in order within Arabic text.
 */
function Ligne({ nom, valeur }: { nom: string; valeur?: string | null }) {
  return (
    <>
      <dt className="text-muted">{nom}</dt>
      <dd className="break-words">
        <bdi>{valeur || '—'}</bdi>
      </dd>
    </>
  );
}

/** The choice holds at once, here and with the account. */
function LanguageCard({ user }: { user: AuthUser }) {
  const langue = useLangueAppli();
  const { setLang } = useLang();
  const t = PROFILE_TEXTS[langue];
  // Spanish is not offered to the roles of the office.
  const langues = LANGUES_APPLI.filter((une) => une !== 'es' || !estDuBureau(user.role));
  // The tick and the selected chip follow the app's language and no state of their own, so they
  // move once setLang has taken effect.
  return (
    <SectionCard title={t.languageTitle} icon={Globe}>
      <p className="mb-3 text-sm text-muted">{t.languageHint}</p>
      <Puces
        libelle={t.languageTitle}
        libelleCache
        options={langues.map((une) => ({
          valeur: une,
          texte: (
            <span className="whitespace-nowrap">
              {une === langue && '✓ '}
              {NOMS_LANGUES[une]}
            </span>
          ),
        }))}
        valeur={langue}
        changer={setLang}
      />
    </SectionCard>
  );
}
