/*
 * Presents a month's lessons in folding, paged lists: those still to confirm in a section of their
 * own, the others by whether they count towards the pay. Both sections take their lists from the
 * same split of the same props, so a lesson shown in one is not repeated in the other. Each row
 * works out the lesson's state again to choose its badge, its reason and whether its worth is
 * struck through.
 */
import { CalendarDays, CircleCheck, CircleMinus, ClipboardCheck, Inbox, type LucideIcon } from 'lucide-react';
import { dateFormat } from '../../l10n/dates';
import { ecrireMontant } from '../../l10n/money';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { Badge } from '../../ui/badge';
import { boutonSecondPetit, carreIcone, carte } from '../../ui/classes';
import { EmptyState } from '../../ui/empty-state';
import { Repliable } from '../../ui/folding';
import { Isole } from '../../ui/isolated';
import { LienAppli, LienBureau } from '../../ui/links';
import { Pagination, usePagination } from '../../ui/pagination';
import { Suite } from '../../ui/sequence';
import { FOND } from '../../ui/tones';
import { lessonLists, stateOfLesson } from './lesson-lists';
import type { SalaryDetailCourse } from './salary-engine';
import type { LessonState } from './salary-texts';
import type { SalaryMonthData } from './settled-months';
import { useSalaryTexts } from './use-salary-texts';

const LESSONS_A_PAGE = 5;

interface Props {
  data: SalaryMonthData;
  /**
   * The present moment in milliseconds, as it is compared with Date.parse of the lesson dates. It
   * parts past lessons from those to come.
   */
  maintenant: number;
}

/**
 * Only the state 'live' leaves lessons to confirm or to come. In any other state both lists are
 * empty, so LessonsToConfirm shows nothing and the fold for coming lessons disappears.
 */
const listsOf = ({ data: { detail, state }, maintenant }: Props) =>
  lessonLists(detail.courses, state === 'live', maintenant);

/** Past lessons that can still come into the pay, and who can see to it. */
export function LessonsToConfirm(props: Props) {
  const { t } = useSalaryTexts();
  const langue = useLangueAppli();
  const { toConfirm } = listsOf(props);
  if (toConfirm.length === 0) return null;
  const byTeacher = toConfirm.some(({ status }) => status === 'scheduled');
  // The list holds scheduled and locked lessons and those done without a record. One of the latter
  // two is enough to show the office link, and the teacher's link can stand beside it when the
  // list is mixed.
  const byOffice = toConfirm.some((lesson) => stateOfLesson(lesson) !== 'scheduled');
  return (
    <section className={`${carte} overflow-hidden`}>
      <Repliable
        signe={<Sign icone={ClipboardCheck} ton="amber" />}
        titre={t.toConfirm(toConfirm.length)}
        sousTitre={byTeacher && t.toConfirmNote}
        padded={false}
      >
        <Lessons titre={t.toConfirm(toConfirm.length)} lessons={toConfirm} />
        <div className="flex flex-wrap gap-2 border-t border-line p-4">
          {byTeacher && (
            <LienAppli href={`/${langue}/my-validations`} className={boutonSecondPetit}>
              {t.confirm}
            </LienAppli>
          )}
          {byOffice && <LienBureau />}
        </div>
      </Repliable>
    </section>
  );
}

export function LessonsOfMonth(props: Props) {
  const { t, site } = useSalaryTexts();
  const { counted, notCounted, toCome } = listsOf(props);
  const { summary, otherLessons } = props.data;
  // Without a rate the rows show no worth. The summary is read only when otherLessons is not set,
  // so it must be present in that case.
  const rate = otherLessons ? undefined : summary!.hourlyRate;
  return (
    <section className={`${carte} divide-y divide-line overflow-hidden`}>
      {otherLessons && <p className="px-4 py-3 text-sm text-muted">{t.otherLessons}</p>}
      <Fold icone={CircleCheck} ton="emerald" titre={t.counted} nombre={counted.length}>
        <Lessons titre={t.counted} lessons={counted} rate={rate} vide={site('tch.sal.noPaid')} />
      </Fold>
      <Fold icone={CircleMinus} ton="neutral" titre={t.notCounted} nombre={notCounted.length}>
        <Lessons titre={t.notCounted} lessons={notCounted} rate={rate} vide={t.noneExcluded} />
      </Fold>
      {toCome.length > 0 && (
        <Fold icone={CalendarDays} ton="blue" titre={t.toCome} nombre={toCome.length}>
          <Lessons titre={t.toCome} lessons={toCome} />
        </Fold>
      )}
    </section>
  );
}

/**
 * The prop is renamed with a capital because JSX takes a lower-case name for an HTML tag and would
 * not render the component.
 */
export function Sign({ icone: Icone, ton }: { icone: LucideIcon; ton: keyof typeof FOND }) {
  return (
    <span className={`${carreIcone} ${FOND[ton]}`}>
      <Icone />
    </span>
  );
}

interface FoldProps {
  icone: LucideIcon;
  ton: keyof typeof FOND;
  titre: string;
  /**
   * The length of the full list, not of the page in view: with 12 lessons the badge says 12 while
   * five are shown.
   */
  nombre: number;
  children: React.ReactNode;
}

export function Fold({ icone, ton, titre, nombre, children }: FoldProps) {
  return (
    <Repliable signe={<Sign {...{ icone, ton }} />} titre={titre} detail={<Badge>{nombre}</Badge>} padded={false}>
      {children}
    </Repliable>
  );
}

interface LessonsProps {
  /** Tells its pages from those of the other lists. */
  titre: string;
  /**
   * Must already be in display order, since paging cuts it into slices of five without sorting.
   */
  lessons: SalaryDetailCourse[];
  /** Shows what each is worth. */
  rate?: number;
  /**
   * Needed only where the list can be shown empty. The callers for lessons to confirm and to come
   * leave it out, as they render nothing for an empty list.
   */
  vide?: string;
}

function Lessons({ titre, lessons, rate, vide = '' }: LessonsProps) {
  // Has to stay above the early return for an empty list: React requires the same hooks in the
  // same order at each render, and the list may fill or empty between two of them.
  const { slice, setPage, ...pages } = usePagination(lessons, LESSONS_A_PAGE);
  if (lessons.length === 0) return <EmptyState dansUneCarte icon={Inbox} title={vide} />;
  return (
    <>
      <ul className="divide-y divide-line border-t border-line">
        {slice.map((lesson) => (
          <Lesson key={lesson.id} lesson={lesson} rate={rate} />
        ))}
      </ul>
      {pages.totalPages > 1 && (
        <div className="border-t border-line px-4 py-3">
          <Pagination {...pages} compact labels={{ pages: titre }} onPageChange={setPage} />
        </div>
      )}
    </>
  );
}

/**
 * The Record type demands a colour for each LessonState, so adding a state without one fails the
 * type check.
 */
const COLOURS: Record<LessonState, Parameters<typeof Badge>[0]['color']> = {
  counted: 'success',
  excluded: 'neutral',
  noRecord: 'warning',
  locked: 'danger',
  scheduled: 'blue',
  reported: 'purple',
  teacherAbsent: 'danger',
  studentAbsent: 'neutral',
  cancelled: 'danger',
  platform: 'warning',
  paused: 'neutral',
};

export const formatLesson = dateFormat({ day: '2-digit', month: 'short', hour: '2-digit', minute: '2-digit' });

function Lesson({ lesson, rate }: { lesson: SalaryDetailCourse; rate?: number }) {
  const { t } = useSalaryTexts();
  const subject = useSubjectLabel();
  const state = stateOfLesson(lesson);
  // A status unknown to stateOfLesson gives null. The badge then shows the raw status, or a
  // question mark if that is empty, in neutral colour and with no reason beside it.
  const [label, reason] = state ? t.state[state] : [lesson.status || '?'];
  // The rate is per hour and the duration in minutes: 45 minutes at 120 give 45 × 120 / 60 = 90.
  // The test is for undefined, so a rate of 0 is still written out. A lesson that isn't counted
  // shows the same sum struck through, as what it would have brought.
  const worth = rate !== undefined && ecrireMontant((lesson.durationMin * rate) / 60, 'EGP');
  return (
    <li className="flex flex-col gap-1 px-4 py-3">
      <div className="flex flex-wrap justify-between gap-x-3 font-semibold">
        <bdi>{lesson.studentName || '—'}</bdi>
        {worth && <Isole>{lesson.counted ? worth : <s className="font-normal text-muted">{worth}</s>}</Isole>}
      </div>
      <Suite
        className="text-sm text-muted"
        parties={[
          subject(lesson.subject),
          formatLesson(lesson.date, t.langue),
          <Isole key="duree">{lesson.durationMin} min</Isole>,
        ]}
      />
      <div className="flex flex-wrap items-center gap-x-2 gap-y-1 text-sm text-muted">
        <Badge color={state ? COLOURS[state] : 'neutral'}>{label}</Badge>
        {reason}
      </div>
    </li>
  );
}
