/*
 * Builds the page where a teacher follows the requests made to the office and makes new ones,
 * exported three times with a different form open at the start. `RequestsPage` reads all the
 * requests at once; `Requests` then filters them by tab, pages them and lets a waiting absence be
 * withdrawn. Each card gets its heading from `titleOf` and its times from `Facts`. Tabs and counts
 * work on the list already read, so only a reload shows what has changed at the office.
 */
import { CalendarX, Inbox } from 'lucide-react';
import { useState, type ComponentProps } from 'react';
import { useAutoRefresh } from '../../core/realtime/use-auto-refresh';
import { heureVersFuseau } from '../../core/time/weekly-times';
import { fuseauAppareil } from '../../core/timezone/display-timezone';
import { useDisplayTimezone } from '../../core/timezone/use-display-timezone';
import { dateFormat, formatMediumDate } from '../../l10n/dates';
import { type Langue, textPicker } from '../../l10n/langue';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { prayerLabel } from '../../sessions/slots/prayer-times';
import { Badge } from '../../ui/badge';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonPrincipal, boutonSecond, boutonSecondPetit, carreIcone, carte } from '../../ui/classes';
import { confirmer } from '../../ui/confirm';
import { EmptyState } from '../../ui/empty-state';
import { GlypheDemandes, GlyphePriere } from '../../ui/glyphs';
import { Isole, Noms } from '../../ui/isolated';
import { EtatListe } from '../../ui/list-state';
import { MessageEnVue } from '../../ui/message';
import { pourProfs } from '../../ui/page-guard';
import { PageHeader } from '../../ui/page-header';
import { Pagination, usePagination } from '../../ui/pagination';
import { Suite } from '../../ui/sequence';
import { Onglets } from '../../ui/tabs';
import { useDonnees } from '../../ui/use-donnees';
import { useEnvoi } from '../../ui/use-envoi';
import { useFocusTarget } from '../../ui/use-focus-target';
import { useMaintenant } from '../../ui/use-maintenant';
import { lessonStart } from '../absences/absence-day';
import { AbsenceRequestDialog, LessonStart } from '../absences/absence-request-dialog';
import { ABSENCE_TEXTS } from '../absences/absence-texts';
import { cancelTeacherAbsenceRequest } from '../absences/teacher-absence-service';
import { PrayerChangeDialog } from '../prayer-times/prayer-change-dialog';
import { PRAYER_REQUEST_TEXTS } from '../prayer-times/prayer-request-texts';
import {
  fetchTeacherRequests,
  REQUEST_TABS,
  requestsUnder,
  type RequestTab,
  type TeacherRequestItem,
} from './teacher-requests';
import { TEACHER_REQUESTS_TEXTS } from './teacher-requests-texts';

/**
 * Kept outside the component, so that each render passes the same array.
 */
const TABLES = ['teacher_absence_requests', 'prayer_change_requests', 'courses'] as const;
const formatDay = dateFormat({ weekday: 'long', day: 'numeric', month: 'long' });

type Form = 'absence' | 'prayer';

/** All that a teacher has asked the office for, and the forms to ask; `form` is the one that the menu has opened. */
function requestsPage(form: Form | null) {
  return pourProfs(function RequestsPage({ user }) {
    const t = textPicker(TEACHER_REQUESTS_TEXTS, useLangueAppli());
    // `form` is only the starting value: once closed, the dialog stays closed although the page is
    // still the one made for it.
    const [open, setOpen] = useState(form);
    const etat = useDonnees(() => fetchTeacherRequests(user.id), [user.id], TABLES);
    useAutoRefresh(etat.recharger);
    const close = () => setOpen(null);
    // The dialogs are mounted only while open, so each opening starts with fresh state and nothing
    // left from the last one.
    return (
      <div className="flex flex-col gap-5">
        <PageHeader kicker={t.kicker} title={t.title} subtitle={t.subtitle} icon={GlypheDemandes} />
        <div className="flex flex-wrap gap-3 *:flex-1 *:basis-40">
          <button type="button" onClick={() => setOpen('absence')} className={boutonPrincipal}>
            <CalendarX />
            {t.newAbsence}
          </button>
          <button type="button" onClick={() => setOpen('prayer')} className={boutonSecond}>
            <GlyphePriere className="size-5" />
            {t.newPrayer}
          </button>
        </div>
        <EtatListe etat={etat}>
          <Requests requests={etat.donnees ?? []} reload={etat.recharger} />
        </EtatListe>
        {open === 'absence' && <AbsenceRequestDialog user={user} fermer={close} />}
        {open === 'prayer' && <PrayerChangeDialog teacherId={user.id} fermer={close} />}
      </div>
    );
  });
}

/**
 * These are made once, when the module loads. Each call gives a component type of its own, so
 * going from one of these pages to another mounts it afresh and `open` starts from the new page's
 * form. Called during a render, `requestsPage` would give a new type each time and lose the state.
 */
export const TeacherRequestsPage = requestsPage(null);
export const TeacherAbsenceRequestPage = requestsPage('absence');
export const PrayerChangeRequestsPage = requestsPage('prayer');

function Requests({ requests, reload }: { requests: readonly TeacherRequestItem[]; reload: () => Promise<void> }) {
  const t = textPicker(TEACHER_REQUESTS_TEXTS, useLangueAppli());
  const { focusId, focusTab, focusProps } = useFocusTarget();
  // A known tab in `focusTab` comes first. With only a request to focus, `all` is opened, since
  // that request may no longer be pending; with neither, it is `pending`. The function runs on the
  // first render only, so it doesn't undo a later change of tab.
  const [tab, setTab] = useState<RequestTab>(
    () => REQUEST_TABS.find((name) => name === focusTab) ?? (focusId ? 'all' : 'pending'),
  );
  const under = requestsUnder(tab, requests);
  const envoi = useEnvoi();
  // Counted in `under`, because that is the list being paged: the twelfth of all requests may be
  // the second under its tab. It is -1 when nothing is focused or the request isn't under this
  // tab.
  const focused = under.findIndex(({ id }) => id === focusId);
  const pages = usePagination(under, undefined, focused);

  /** The list says how it went: the card may be gone, or stand under another tab. */
  async function withdraw(id: string) {
    if (!(await confirmer({ titre: t.confirmCancel, bouton: t.cancel }))) return;
    // One `envoi` serves the whole list, so `pour` records which request is under way; without it,
    // every waiting absence would look busy.
    await envoi.envoyer(() => cancelTeacherAbsenceRequest(id), { pour: id, dit: t.cancelled });
    // Waits for the sending to end, so that the list isn't read as it was before. The outcome
    // isn't looked at: after a refusal too, the teacher gets the present state of the requests.
    await reload();
  }

  // Counts over all the requests and not those under the open tab, so the summary stays the same
  // when the tab changes.
  const count = (status: string) => requests.filter((request) => request.status === status).length;
  // The figure in each tab comes from `requestsUnder`, the same filter that fills the list, and
  // covers all its pages.
  return (
    <Onglets
      libelle={t.historyTitle}
      ouvert={tab}
      ouvrir={setTab}
      onglets={REQUEST_TABS.map((name) => ({
        cle: name,
        texte: `${t.tabs[name]} (${requestsUnder(name, requests).length})`,
      }))}
    >
      <div className="flex flex-col gap-3 pt-3">
        {requests.length > 0 && (
          <div data-tutorial="requests-kpi">
            <Suite
              className="text-sm text-muted"
              parties={[`${count('approved')} ${t.approvedShort}`, `${count('rejected')} ${t.rejectedShort}`]}
            />
          </div>
        )}
        <MessageEnVue message={envoi.message} />
        {under.length === 0 ? (
          <EmptyState icon={Inbox} title={t.empty} description={t.emptyHint} />
        ) : (
          <ul className={`${carte} divide-y divide-line`}>
            {pages.slice.map((request) => (
              <li key={request.id} {...focusProps(request.id)}>
                <RequestCard
                  request={request}
                  busy={envoi.occupe && envoi.pour === request.id}
                  withdraw={() => withdraw(request.id)}
                />
              </li>
            ))}
          </ul>
        )}
        {pages.totalPages > 1 && (
          <Pagination {...pages} onPageChange={pages.setPage} onPerPageChange={pages.setPerPage} />
        )}
      </div>
    </Onglets>
  );
}

/**
 * `rejected` is left out and takes the `danger` colour where the badge is drawn.
 */
const STATES: Record<string, ComponentProps<typeof Badge>['color']> = { pending: 'warning', approved: 'success' };

interface CardProps {
  request: TeacherRequestItem;
  busy: boolean;
  withdraw: () => void;
}

/** One request with the office's answer. An absence can be taken back while it waits. */
function RequestCard({ request, busy, withdraw }: CardProps) {
  const langue = useLangueAppli();
  const t = textPicker(TEACHER_REQUESTS_TEXTS, langue);
  const { mdp } = useTextesAppli();
  // As `kind` is a constant taken from `request`, checking it further down also tells TypeScript
  // that `request` is an absence and has an `absenceDate`.
  const { kind, status, reason, officeNote, createdAt } = request;
  const Icon = kind === 'prayer' ? GlyphePriere : CalendarX;
  // Any status other than these two is shown as `rejected`, so one without a text of its own still
  // gets a badge. The withdraw button goes by `status` itself.
  const state = status === 'pending' || status === 'approved' ? status : 'rejected';

  // The withdraw button adds the day to its `aria-label`, because several cards may carry the same
  // visible word and a screen reader would not tell them apart.
  return (
    <div className="flex gap-3 p-4">
      <span className={`${carreIcone} bg-blue-soft text-blue-ink`}>
        <Icon className="size-5" />
      </span>
      <div className="flex min-w-0 flex-1 flex-col gap-1">
        <div className="flex flex-wrap items-start justify-between gap-x-3 gap-y-1">
          <h2 className="font-semibold">{titleOf(request, langue)}</h2>
          <Badge color={STATES[state] ?? 'danger'}>{t.states[state]}</Badge>
        </div>
        <Facts request={request} />
        {reason && (
          <p className="text-sm">
            « <bdi>{reason}</bdi> »
          </p>
        )}
        {officeNote && (
          <p className="text-sm">
            <b>{t.officeReply}</b> <bdi>{officeNote}</bdi>
          </p>
        )}
        <p className="text-sm text-muted">
          {t.sentOn} {formatMediumDate(createdAt, langue)}
        </p>
        {kind !== 'prayer' && status === 'pending' && (
          <BoutonOccupe
            type="button"
            occupe={busy}
            texte={t.cancel}
            texteOccupe={mdp.sending}
            aria-label={`${t.cancel} — ${formatDay(request.absenceDate, langue)}`}
            className={`${boutonSecondPetit} mt-1 self-start`}
            onClick={withdraw}
          />
        )}
      </div>
    </div>
  );
}

/**
 * Once prayers are dealt with, only absences remain: `course` has its own title and the rest are
 * called a full day.
 */
function titleOf(request: TeacherRequestItem, langue: Langue): string {
  const t = textPicker(TEACHER_REQUESTS_TEXTS, langue);
  if (request.kind === 'prayer') return `${t.typePrayer} — ${prayerLabel(request.prayer, langue)}`;
  return request.kind === 'course' ? t.typeAbsenceCourse : t.typeAbsenceFull;
}

/** What was asked for: prayers in the teacher's zone, lessons in the device's; a whole day off is one of the centre. */
function Facts({ request }: { request: TeacherRequestItem }) {
  const langue = useLangueAppli();
  // An absence uses neither `tz` nor `now`, but the hooks have to run before the first return,
  // whatever the kind.
  const { tz } = useDisplayTimezone();
  const now = new Date(useMaintenant(3_600_000));
  const subjectLabel = useSubjectLabel();
  if (request.kind === 'prayer') {
    const { currentTime, proposedTime, proposedDuration } = request;
    // Without a current time, only the proposed one is left and no arrow is drawn. Shown in Paris,
    // 18:00 and 17:45 give "18:00 → 17:45"; null and 17:45 give just "17:45".
    const times = [currentTime, proposedTime].filter((time) => time !== null);
    return (
      <Suite
        parties={[
          <Isole key="times">{times.map((time) => heureVersFuseau(time, tz, now)).join(' → ')}</Isole>,
          proposedDuration && `${proposedDuration} ${textPicker(PRAYER_REQUEST_TEXTS, langue).minutes}`,
        ]}
      />
    );
  }
  const { kind, absenceDate, lessons } = request;
  // Undefined when the absence has no lessons. A `course` request then takes the branch below and
  // shows its date alone, as there is no hour, subject or name to give.
  const [lesson] = lessons;
  if (kind === 'full_day' || !lesson) {
    // The number is given only for a full day that has lessons: with three, the day and the count
    // stand above three start times; with none, the day stands alone.
    const count = kind === 'full_day' && lesson && textPicker(ABSENCE_TEXTS, langue).lessons(lessons.length);
    return (
      <>
        <Suite parties={[formatDay(absenceDate, langue), count]} />
        <Suite
          className="text-sm text-muted"
          parties={lessons.map(({ id, time }) => (
            <LessonStart key={id} time={time} day={absenceDate} />
          ))}
        />
      </>
    );
  }
  // The day is taken from the lesson's start together with the hour, and not from `absenceDate`: a
  // lesson at 23:30 in Paris falls on the next day in Moscow, and the date shown has to match the
  // hour beside it.
  const { day, hour } = lessonStart(lesson.time, fuseauAppareil());
  return (
    <Suite
      parties={[
        formatDay(day, langue),
        <Isole key="time">{hour}</Isole>,
        subjectLabel(lesson.subject),
        <Noms key="names" noms={lesson.studentNames} />,
      ]}
    />
  );
}
