/*
 * Lets a teacher pick a day of the centre, then the whole day or one lesson of it, give a reason
 * and send the request. The choices live in a draft, while the week on show is separate state. On
 * each render the day and the lesson are looked up again among the days offered and the lessons
 * loaded, so a stale draft can't be sent as a valid choice. Days are grouped by the centre's clock
 * but hours are shown on the device's, so a lesson may carry another weekday than the day it
 * stands under.
 */
import { ChevronLeft, ChevronRight } from 'lucide-react';
import { useState } from 'react';
import type { AuthUser } from '../../core/auth/auth-user';
import { newUuid } from '../../core/client/query';
import type { Course } from '../../core/lessons/course';
import { getCoursesInRange } from '../../core/lessons/courses-service';
import { FUSEAU_REFERENCE } from '../../core/time/paris';
import { fuseauAppareil } from '../../core/timezone/display-timezone';
import { dateFormat, intlLocale } from '../../l10n/dates';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { EtatBureau, useBureau } from '../../support/office/etat-bureau';
import { annoncer } from '../../ui/announce';
import { BoutonOccupe } from '../../ui/busy-button';
import { ChoixDecrits } from '../../ui/choice';
import { boutonIcone } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { ChampTexte } from '../../ui/field';
import { Formulaire } from '../../ui/form';
import { Isole, Noms } from '../../ui/isolated';
import { LienAppli } from '../../ui/links';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { Message } from '../../ui/message';
import { Suite } from '../../ui/sequence';
import { BandeJours } from '../../ui/tabs';
import { useBrouillon } from '../../ui/use-brouillon';
import { useDonnees } from '../../ui/use-donnees';
import { useEnvoi } from '../../ui/use-envoi';
import { useMaintenant } from '../../ui/use-maintenant';
import { checkAbsenceDate, dayBounds, daysOffered, lessonStart, lessonsToMiss, weeksAhead } from './absence-day';
import { ABSENCE_TEXTS } from './absence-texts';
import { createTeacherAbsenceRequest, SHORTEST_REASON } from './teacher-absence-service';

const LONGEST_REASON = 500;
const LECTURE_MS = 1_800;

const weekday = dateFormat({ weekday: 'short' });
const dayAndMonth = dateFormat({ day: '2-digit', month: '2-digit' }, () => 'fr-FR');

/**
 * Shares the field `what` with lesson ids, so it must never equal one.
 */
const WHOLE_DAY = 'full_day';
/**
 * A function, so that a new draft can get an id of its own. That id becomes the id of the request,
 * and the service relies on it staying the same over all tries: it leaves that id out when it
 * looks for duplicates, and recognises an earlier try that did arrive.
 */
const emptyForm = () => ({
  id: newUuid(),
  day: '',
  /** The whole day, or the id of one of its lessons. */
  what: '',
  reason: '',
});

/** Asks the office for a day off, or for one lesson of it. */
export function AbsenceRequestDialog({ user, fermer }: { user: AuthUser; fermer: () => void }) {
  const langue = useLangueAppli();
  const t = textPicker(ABSENCE_TEXTS, langue);
  const { mdp } = useTextesAppli();
  const now = new Date(useMaintenant(30_000));
  const bureau = useBureau(user.gender);
  const envoi = useEnvoi();
  const [form, write, forget] = useBrouillon('teacher-absence', emptyForm);
  // Opens on the week of the day in the draft. With today 25 October and a draft for 3 November,
  // nine days ahead gives week 1, which starts on 1 November. An empty or past day gives week 0.
  // Later changes come from `turn` alone.
  const [weeks, setWeeks] = useState(() => weeksAhead(now, form.day));
  const [tried, setTried] = useState(false);

  const days = daysOffered(now, weeks);
  // The first day is enough as a key, since the other six follow from it; it changes with the week
  // and also when midnight passes in Paris.
  const lue = useDonnees(() => readLessons(days, user.id), [days[0]], ['courses', 'sessions']);
  // Filtered anew on each render, so a lesson drops out once it has begun. Without loaded data the
  // result is empty rather than a list, which the parts below show as unknown, not as zero
  // lessons.
  const lessonsOf = (day: string) => lue.donnees && lessonsToMiss(lue.donnees, day, user.id, now);
  const day = days.includes(form.day) ? form.day : null; // the draft may be of last week
  // Looked up by id instead of trusting the draft: a lesson since begun, called off or given to a
  // colleague is no longer found and must be chosen again.
  const lesson = (day && lessonsOf(day)?.find(({ id }) => id === form.what)) || null;
  // The whole day can be chosen even when the lessons couldn't be read; a single lesson can't. The
  // test on `day` also lets `send` pass it on as a string.
  const chosen = day !== null && (form.what === WHOLE_DAY || lesson !== null);
  const reason = form.reason.trim();
  // Without a chosen day, today stands in, so that a closed office shows at once. The days offered
  // start today, so the past can't be the reason here. While the state of the office is unknown,
  // null is passed, which doesn't block.
  const check = checkAbsenceDate(day ?? days[0]!, bureau && bureau.ouvert, now);
  const closed = !check.ok && check.reason === 'office_closed';

  // The chosen day isn't in the new week, so day and choice are cleared together; the reason and
  // the id of the draft stay. The title is worked out from `weeks + by` because the state still
  // holds the old week at this point.
  function turn(by: number) {
    setWeeks(weeks + by);
    annoncer(weekTitle(daysOffered(now, weeks + by), langue));
    write({ day: '', what: '' });
  }

  async function send() {
    // Set before the checks, so that a refused attempt makes the missing choice or reason show.
    setTried(true);
    // The reason is measured after trimming: two letters between spaces are still too short for
    // the minimum of 3. From here on a null `lesson` can only mean the whole day, which is what
    // `kind` below rests on.
    if (!chosen || reason.length < SHORTEST_REASON || closed) return;
    await envoi.envoyer(
      () =>
        createTeacherAbsenceRequest({
          id: form.id,
          teacherId: user.id,
          kind: lesson ? 'course' : 'full_day',
          absenceDate: day,
          courseId: lesson && lesson.id,
          courseLabel: lesson && officeLabel(lesson),
          reason,
        }),
      {
        dit: t.success,
        lecture: LECTURE_MS,
        // The draft has to go with its id. Another request sent under the same id would be taken
        // for a new try of this one, and the service would withdraw the first to insert the
        // second.
        reussi: () => {
          forget();
          fermer();
        },
        // The service marks an absence that is already waiting by its code, and the words for it
        // come from here. Other refusals bring their own text, with a general one as fallback.
        echec: ({ code, error }) => (code === 'duplicate' ? t.alreadyAsked : error || t.err),
      },
    );
  }

  const support = (
    <LienAppli href={`/${langue}/my-support`} className="font-semibold text-blue underline">
      {t.goSupport}
    </LienAppli>
  );
  // A closed office comes before a missing choice, since choosing wouldn't help while sending is
  // disabled.
  const message = closed ? (
    <div className="flex flex-col gap-2 text-sm">
      <p className="font-semibold">{t.officeClosedBlocker}</p>
      <EtatBureau bureau={bureau} siFerme sansEnvoi />
      <p>
        {t.contactBureau} {support}
      </p>
    </div>
  ) : (
    tried && !chosen && <Message ton="rose">{t.chooseFirst}</Message>
  );
  return (
    <Formulaire envoyer={send} marques={tried && !chosen ? ['what'] : []}>
      <Dialogue
        titre={t.title}
        sousTitre={t.subtitle}
        fermer={fermer}
        envoi={envoi}
        annuler={mdp.cancel}
        oublier={forget}
        message={!envoi.fait && message}
        pied={
          <BoutonOccupe
            occupe={envoi.occupe}
            disabled={closed || envoi.fait}
            texte={t.submit}
            texteOccupe={t.sending}
          />
        }
      >
        <div className="flex flex-col gap-4">
          <div>
            <div className="flex items-center justify-between">
              <button
                type="button"
                aria-label={t.previousWeek}
                disabled={weeks === 0}
                onClick={() => turn(-1)}
                className={`${boutonIcone} -ms-2 disabled:opacity-40`}
              >
                <ChevronLeft className="rtl:-scale-x-100" />
              </button>
              <h3 className="font-semibold">{weekTitle(days, langue)}</h3>
              <button
                type="button"
                aria-label={t.nextWeek}
                onClick={() => turn(1)}
                className={`${boutonIcone} -me-2 disabled:opacity-40`}
              >
                <ChevronRight className="rtl:-scale-x-100" />
              </button>
            </div>
            <BandeJours
              libelle={t.chooseDay}
              ouvert={day}
              ouvrir={(opened) => opened !== day && write({ day: opened, what: '' })}
              jours={days.map((cle) => ({
                cle,
                nom: weekday(cle, langue),
                date: dayAndMonth(cle, langue),
                signe: <LessonCount lessons={lessonsOf(cle)} />,
              }))}
            >
              <div className="flex flex-col gap-2 pt-4">
                {lue.donnees?.some(isOnAnotherDay) && <p className="text-sm text-muted">{t.parisDays}</p>}
                {lue.erreur && <LigneErreur recharger={lue.recharger} />}
                {day && !lue.donnees && !lue.erreur && <Chargement />}
                {day && (
                  <WhatToMiss
                    day={day}
                    lessons={lessonsOf(day)}
                    value={form.what || null}
                    change={(what) => write({ what })}
                  />
                )}
              </div>
            </BandeJours>
          </div>
          <ChampTexte
            libelle={t.reason}
            value={form.reason}
            maxLength={LONGEST_REASON}
            placeholder={t.reasonPlaceholder}
            onChange={(e) => write({ reason: e.target.value })}
            erreur={tried && reason.length < SHORTEST_REASON ? t.reasonRequired : null}
          />
          {!closed && (
            <p className="text-sm text-muted">
              {t.multiDayNotice} {support}
            </p>
          )}
        </div>
      </Dialogue>
    </Formulaire>
  );
}

/**
 * Reads the whole week at once, so that each day can show its count. The bounds are the centre's:
 * for 25 to 31 October 2026 they are 22:00Z on the 24th and 22:59Z on the 31st, as the clocks go
 * back in between.
 */
function readLessons(days: readonly string[], teacherId: string): Promise<Course[]> {
  const from = dayBounds(days[0]!).start;
  const to = dayBounds(days.at(-1)!).end;
  return getCoursesInRange(from.toISOString(), to.toISOString(), null, teacherId);
}

/** Here its day isn't the centre's, under which it stands. */
const isOnAnotherDay = ({ date }: Course) =>
  lessonStart(date, fuseauAppareil()).day !== lessonStart(date, FUSEAU_REFERENCE).day;

/** The lesson as the office knows it. */
function officeLabel({ date, subject, allStudentNames }: Course): string {
  // Uses the centre's clock, unlike the list on screen: a lesson at 17:00Z on 25 October 2026
  // begins with 18:00 whatever the device's zone. An empty subject or list of names is dropped
  // along with its dash.
  return [lessonStart(date, FUSEAU_REFERENCE).hour, subject, allStudentNames.join(', ')].filter(Boolean).join(' — ');
}

function weekTitle(days: readonly string[], langue: string): string {
  // A bare date is parsed as midnight UTC, so it must be formatted in UTC too; in Montreal's zone
  // each title would be a day early.
  const format = new Intl.DateTimeFormat(intlLocale(langue), { day: 'numeric', month: 'long', timeZone: 'UTC' });
  return format.formatRange(new Date(days[0]!), new Date(days.at(-1)!));
}

/** Under a day; nothing while its lessons aren't known. */
function LessonCount({ lessons }: { lessons: readonly Course[] | null }) {
  const t = textPicker(ABSENCE_TEXTS, useLangueAppli());
  // Null means not known and shows nothing, whereas an empty list shows a dash, with words for
  // screen readers.
  if (!lessons) return null;
  return (
    <>
      <span aria-hidden>{lessons.length || '—'}</span>
      <span className="sr-only">{lessons.length > 0 ? t.lessons(lessons.length) : t.noCourseAvailable}</span>
    </>
  );
}

/** The hour of a lesson on this device, as in the planning; after its weekday where that isn't the centre's `day`. */
export function LessonStart({ time, day }: { time: string; day: string }) {
  const langue = useLangueAppli();
  // For a device in Montreal, a lesson at 22:30Z on 24 October 2026 starts at 18:30 on Saturday
  // but stands under Sunday the 25th, so the weekday is put before the hour.
  const start = lessonStart(time, fuseauAppareil());
  return (
    <>
      {start.day !== day && `${weekday(start.day, langue)} `}
      <Isole>{start.hour}</Isole>
    </>
  );
}

interface WhatProps {
  day: string;
  /**
   * Null while they aren't known; an empty list means a day without lessons.
   */
  lessons: readonly Course[] | null;
  value: string | null;
  change: (what: string) => void;
}

/** The whole day, or one of its lessons; of a day whose lessons can't be read, the whole day alone. */
function WhatToMiss({ day, lessons, value, change }: WhatProps) {
  // The choice is keyed by the day, so another day mounts a fresh group instead of reusing the
  // state of the last one.
  const t = textPicker(ABSENCE_TEXTS, useLangueAppli());
  const subjectLabel = useSubjectLabel();
  return (
    <ChoixDecrits
      key={day}
      name="what"
      libelle={t.type}
      libelleCache
      valeur={value}
      changer={change}
      options={[
        {
          valeur: WHOLE_DAY,
          texte: (
            <span className="flex flex-wrap justify-between gap-x-4">
              <b>{t.fullDay}</b>
              {lessons && (lessons.length > 0 ? t.lessons(lessons.length) : t.noCourseAvailable)}
            </span>
          ),
        },
        ...(lessons ?? []).map(({ id, date, subject, allStudentNames }) => ({
          valeur: id,
          texte: (
            <span className="flex gap-4">
              <b>
                <LessonStart time={date} day={day} />
              </b>
              <span className="min-w-0 flex-1">
                <Suite parties={[subjectLabel(subject), <Noms key="names" noms={allStudentNames} />]} />
              </span>
            </span>
          ),
        })),
      ]}
    />
  );
}
