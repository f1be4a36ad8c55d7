/*
 * Draws a teacher's own profile page, where the phone number is the one field that can be edited.
 * Identity comes from `user` and the rest from the fetched details, so a failed read still leaves
 * the name and email on screen beside the error line. Pencil, field and save button share the
 * `saisie` state: setting it opens the field, and a successful save or an unchanged number clears
 * it. Availability goes through `weekIn`, which moves the Paris windows to the teacher's zone
 * before the grid draws them.
 */
import { CalendarOff, Lock, Pencil } from 'lucide-react';
import { useState, type ReactNode } from 'react';
import type { AuthUser } from '../../core/auth/auth-user';
import { nomDe } from '../../core/people/full-name';
import { contactZoomVisible } from '../../core/people/zoom-contact';
import { fuseauUtilisateur } from '../../core/timezone/display-timezone';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useLang } from '../../l10n/site/lang-provider';
import { Badge } from '../../ui/badge';
import { BoutonOccupe } from '../../ui/busy-button';
import { SectionCard } from '../../ui/cards';
import { boutonSecond, carte } from '../../ui/classes';
import { EmptyState } from '../../ui/empty-state';
import { Champ } from '../../ui/field';
import { Formulaire } from '../../ui/form';
import { GlypheProfil } from '../../ui/glyphs';
import { Initiale } from '../../ui/initial';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { PageHeader } from '../../ui/page-header';
import { useDonnees } from '../../ui/use-donnees';
import { useEnvoi } from '../../ui/use-envoi';
import { useMaintenant } from '../../ui/use-maintenant';
import { CalendarLinkCard } from '../calendar/calendar-card';
import { NotificationPrefsCard } from '../notifications/preferences-card';
import { PushToggle } from '../notifications/push-toggle';
import { saveProfile } from '../profile/profile-service';
import { PROFILE_TEXTS } from '../profile/profile-texts';
import { AvailabilityWeekGrid } from './availability-week-grid';
import { IjazaBadge } from './ijaza-badge';
import { fetchTeacherDetails, type TeacherDetails } from './teacher-profile-service';
import { TEACHER_PROFILE_TEXTS } from './teacher-profile-texts';
import { weekIn } from './week';

/** What the office recorded about a teacher, who changes the phone number alone. */
export function TeacherProfile({ user }: { user: AuthUser }) {
  const langue = useLangueAppli();
  const { t: site } = useLang();
  const t = textPicker(TEACHER_PROFILE_TEXTS, langue);
  const etat = useDonnees(
    () => fetchTeacherDetails(user.id),
    [user.id],
    ['profiles', 'teachers', 'teacher_availability'],
  );
  // Null while loading and after a failed first read, so each block that needs the details tests
  // it, and the pencil stays disabled until it is there.
  const prof = etat.donnees;
  // Nothing stands below the loading line yet that it would push away.
  const lu = prof !== null || etat.erreur;
  // Its `occupe` flag locks the field and the button during a save, and its `message` stands under
  // the field.
  const envoi = useEnvoi();
  /** The phone number while it is being changed, and what stood there. */
  const [saisie, setSaisie] = useState<{ phone: string; avant: string | null } | null>(null);

  // Runs when the form is submitted. The phone field and the save button are drawn only while
  // `saisie` is set, which is what the non-null assertions here rely on.
  async function enregistrer() {
    const { avant } = saisie!;
    // Blank input means no number: "  " trims to an empty string and becomes null, the same value
    // as a profile without a phone.
    const phone = saisie!.phone.trim() || null;
    // Nothing to send: with "0612" stored, typing " 0612 " trims to the same text and merely
    // closes the field.
    if (phone === avant) return setSaisie(null);
    // The number seen when editing began goes along with the new one, so that a change made
    // elsewhere in the meantime can come back as `now` instead of being silently overwritten.
    await envoi.envoyer(() => saveProfile({ id: user.id, phone: avant }, { phone }), {
      reussi: () => {
        // Puts the saved number into the shown details before the field closes; otherwise the line
        // would fall back to the old `prof.phone`.
        etat.anticiper({ ...prof!, phone });
        setSaisie(null);
      },
      // A failure carrying `now` is a conflict, and its text names the number stored at present,
      // or a dash when there is none. Other failures show their own error.
      echec: (echec) => ('now' in echec ? PROFILE_TEXTS[langue].changed(echec.now.phone || '—') : echec.error),
      // Keeps what was typed and moves only the starting point. If A was shown, B typed and C
      // stored meanwhile, `avant` becomes C and the next submit sends B against C. The field is
      // disabled during the save, so the captured `saisie` still holds the latest text.
      entreTemps: (now) => setSaisie({ ...saisie!, avant: now.phone }), // a second tap then means it
    });
  }

  return (
    <>
      <Formulaire envoyer={enregistrer}>
        <PageHeader
          kicker={site('tch.dash.kicker')}
          title={site('tch.prof.title')}
          subtitle={site('tch.prof.subtitle')}
          icon={GlypheProfil}
          actions={
            !saisie && (
              <button
                type="button"
                disabled={!prof}
                className={boutonSecond}
                onClick={() => setSaisie({ phone: prof!.phone ?? '', avant: prof!.phone })}
              >
                <Pencil />
                {t.edit}
              </button>
            )
          }
        />
        {etat.erreur && <LigneErreur recharger={etat.recharger} />}
        {!lu && <Chargement texte={t.loadingAvail} />}
        {lu && (
          <>
            <section className={`${carte} flex flex-col gap-3 p-4`}>
              <div className="flex items-center gap-3">
                <Initiale nom={user.firstName || '?'} />
                <div className="min-w-0">
                  <p className="font-semibold">
                    <bdi>{nomDe(user)}</bdi>
                  </p>
                  <p className="text-muted">{t.teacher}</p>
                </div>
              </div>
              {prof && prof.subjects.length > 0 && (
                <div className="flex flex-col gap-2">
                  <h2 className="text-sm text-muted">{t.subjectsTaught}</h2>
                  <p className="flex flex-wrap gap-2">
                    {prof.subjects.map((matiere) => (
                      <Badge key={matiere} color="blue">
                        <bdi>{matiere}</bdi>
                      </Badge>
                    ))}
                  </p>
                </div>
              )}
              <IjazaBadge ijaza={prof?.ijaza ?? null} />
            </section>
            <SectionCard title={site('tch.prof.personalInfo')} padded={false}>
              <div className="divide-y divide-line">
                <ProfileField label={site('tch.prof.firstName')} value={user.firstName} />
                <ProfileField label={site('tch.prof.lastName')} value={user.lastName} />
                <ProfileField label={site('tch.prof.email')} value={user.email} ltr />
                {prof && (
                  <>
                    <ProfileField
                      label={site('tch.prof.phone')}
                      value={saisie?.phone ?? prof.phone}
                      editing={saisie !== null}
                      disabled={envoi.occupe}
                      onChange={(phone) => setSaisie({ ...saisie!, phone })}
                      ltr
                    />
                    {saisie && (
                      <div className="flex flex-col gap-3 px-4 py-3">
                        {envoi.message}
                        <BoutonOccupe occupe={envoi.occupe} texte={t.save} texteOccupe={site('btn.loading')} />
                      </div>
                    )}
                    <ProfileField label={site('tch.prof.nationality')} value={prof.nationality} />
                    <ProfileField label={site('tch.prof.country')} value={prof.country} />
                  </>
                )}
              </div>
            </SectionCard>
          </>
        )}
      </Formulaire>
      {prof && contactZoomVisible() && (
        <SectionCard title={site('tch.prof.zoomInfo')} padded={false}>
          <div className="divide-y divide-line">
            <ProfileField label={site('tch.prof.zoomId')} value={prof.zoomEmail} ltr />
            <Verrou>{t.contactOffice}</Verrou>
          </div>
        </SectionCard>
      )}
      {prof && <Disponibilites prof={prof} />}
      {lu && (
        <div className={`${carte} divide-y divide-line overflow-hidden`}>
          <PushToggle user={user} plie />
          <NotificationPrefsCard user={user} plie />
          <CalendarLinkCard user={user} plie />
        </div>
      )}
    </>
  );
}

/**
 * Shows the weekly windows on the clock of the teacher's zone, read-only. The lock line below
 * stands in both cases, with or without windows.
 */
function Disponibilites({ prof }: { prof: TeacherDetails }) {
  const { t: site } = useLang();
  const t = textPicker(TEACHER_PROFILE_TEXTS, useLangueAppli());
  const zone = fuseauUtilisateur({ role: 'teacher', profileTimezone: prof.timezone });
  // An hour in milliseconds. The week needs a current date because the gap between Paris and
  // another zone can change with daylight saving time.
  const maintenant = useMaintenant(3_600_000);
  const semaine = weekIn(zone, prof.availability, prof.prayers, new Date(maintenant));
  // Looks at the windows alone: `weekIn` has already dropped the unavailable slots, and prayers
  // without any window still count as an empty week.
  const vide = semaine.jours.every(({ plages }) => plages.length === 0);
  return (
    <section className="flex flex-col gap-2">
      <h2 className="font-semibold">{site('tch.prof.availability')}</h2>
      {!vide && <p className="text-sm text-muted">{t.localTime}</p>}
      <div className={`${carte} overflow-hidden`}>
        {vide ? (
          <EmptyState icon={CalendarOff} title={t.noAvailTitle} description={t.noAvailHint} />
        ) : (
          <AvailabilityWeekGrid semaine={semaine} />
        )}
        <div className="border-t border-line">
          <Verrou>{t.adminOnly}</Verrou>
        </div>
      </div>
    </section>
  );
}

/**
 * A line with a padlock, for details that the teacher can read here but not change.
 */
function Verrou({ children }: { children: ReactNode }) {
  return (
    <p className="flex items-center gap-2 px-4 py-3 text-sm text-muted">
      <Lock className="size-4" />
      {children}
    </p>
  );
}

interface FieldProps {
  label: string;
  /**
   * Null and an empty string both show as a dash when the field is not being edited.
   */
  value: string | null;
  editing?: boolean;
  /**
   * Has an effect only together with `editing`; the plain line ignores it, as it does `onChange`.
   */
  disabled?: boolean;
  onChange?: (value: string) => void;
  /** An address or a number: in its own order in every language. */
  ltr?: boolean;
}

/** A labelled value, or its field while it is edited. */
function ProfileField({ label, value, editing, disabled, onChange, ltr }: FieldProps) {
  // This branch is fixed to a telephone input that takes the focus, so another kind of field can't
  // become editable through `editing` alone.
  if (editing) {
    // Null becomes an empty string to keep the input controlled. The text is passed on as typed;
    // trimming waits for the submit, so spaces can be entered between digits.
    return (
      <Champ
        className="px-4 py-3"
        libelle={label}
        type="tel"
        autoFocus
        disabled={disabled}
        value={value ?? ''}
        onChange={(e) => onChange?.(e.target.value)}
      />
    );
  }
  // The direction is forced only when there is a value: a phone number keeps its order within
  // Arabic text, while the dash follows the page.
  return (
    <p className="flex min-h-11 flex-wrap items-center gap-x-3 px-4 py-2">
      <span className="w-[7rem] shrink-0 text-sm text-muted">{label}</span>
      <bdi dir={ltr && value ? 'ltr' : undefined} className="min-w-0 break-words">
        {value || '—'}
      </bdi>
    </p>
  );
}
