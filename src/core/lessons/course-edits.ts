/*
 * Applies edits to a lesson through updateCourse, which reads the stored row, refuses what a
 * finished session or a busy teacher forbids, writes, and then starts the follow-ups: the audit
 * entry, the session's quota and dates, and a notice to the teacher. updateCourseWithForcing wraps
 * it so that office staff can override a refusal that carries a rule, and setCourseStatus goes
 * through that wrapper. The row read at the start serves both the checks and the follow-ups, so it
 * has to be taken before the write. A failed follow-up is logged and leaves the result a success.
 */
import { estDuBureau, type Role } from '../auth/auth-user';
import { backendClient } from '../backend-client';
import { invalidateDedupe } from '../cache/query-cache';
import type { Changes, Row } from '../client/database';
import { backendFailure, type Failure, refusal } from '../client/failure';
import { lireBlocage, regleForcee, type Blocage } from '../client/forcing';
import { type Result, withoutKeys } from '../client/query';
import { enFrancais } from '../client/refusals';
import { ecritureImmediate, writeNow } from '../client/write-now';
import { avecForcage } from '../forcing/forced-operation';
import { userNotice } from '../notifications/create-notifications';
import { withFocusMeta } from '../notifications/focus-links';
import { tell } from '../notifications/kept-notices';
import type { SessionStatus } from '../sessions/session-states';
import { jourParis } from '../time/paris';
import { validationWindowExpired } from './confirmation-deadline';
import type { LessonStatus } from './course';
import { findCourseConflict } from './course-edit-conflict';
import { preserveSessionQuota } from './quota-upkeep';

export interface CourseEditContext {
  actorId?: string | null;
  /**
   * Decides more than the audit entry: it lifts the freeze for an admin, opens the forcing route
   * for office staff, and determines whether the teacher is told of a lesson taken back.
   */
  actorRole?: Role | null;
  /** The status that the screen showed: the edit applies only while the lesson still has it. */
  previousStatus?: LessonStatus | null;
  entityLabel?: string | null;
}

/**
 * An absent or undefined field leaves its column alone, while null is written as null. So { note:
 * null } clears the note and { note: undefined } changes nothing.
 */
export interface CourseChanges {
  status?: LessonStatus;
  note?: string | null;
  absenceKind?: Valeurs['absence_kind'];
  cancelledCounted?: boolean;
  courseDate?: string;
  durationMin?: number;
  /**
   * Null removes the lesson's own teacher, after which mapCourses falls back to the teacher of the
   * session.
   */
  teacherId?: string | null;
  originalDate?: string | null;
  originalDuration?: number | null;
}

/**
 * A non-null blocage names the rule that refused the edit; null means that no such rule is known,
 * as after a failed read or for a lesson that is gone.
 */
export type CourseEditResult = { success: true } | (Failure & { blocage: Blocage | null });

type Valeurs = Changes<'courses'>;

/** The columns of what is to change. */
function valeursDe(changes: CourseChanges): Valeurs {
  const valeurs: Valeurs = {
    status: changes.status,
    note: changes.note,
    absence_kind: changes.absenceKind,
    cancelled_counted: changes.cancelledCounted,
    course_date: changes.courseDate,
    duration_min: changes.durationMin,
    teacher_id: changes.teacherId,
    original_date: changes.originalDate,
    original_duration: changes.originalDuration,
  };
  // Undefined columns are dropped here so that updateCourse can recognise an empty edit by
  // counting keys, and so that 'status' in changes later means that a status was really given.
  return withoutKeys(
    valeurs,
    Object.keys(valeurs).filter((colonne) => valeurs[colonne as keyof Valeurs] === undefined),
  );
}

/**
 * These two names go out in a refusal and are asked for again through regleForcee, so both uses
 * must keep the same string or a forced edit would be refused again.
 */
const SESSION_FIGEE = 'session_terminee_figee';
const PROF_OCCUPE = 'creneau_prof_occupe';

const SESSION_TERMINEE = enFrancais(
  'Session terminée — ses cours ne peuvent plus être modifiés (seul un administrateur peut corriger).',
  'impossible',
);
export const COURS_MODIFIE = enFrancais(
  "Ce cours a été modifié entre-temps (son statut n'est plus celui affiché). Rechargez la page avant de recommencer.",
  'gone',
);
const COURS_ABSENT = enFrancais("Ce cours n'a pas pu être modifié. Rechargez la page avant de recommencer.", 'gone');

/**
 * Has to stay in step with the select in updateCourse: a column added here must also be read
 * there.
 */
type Cours = Pick<
  Row<'courses'>,
  'session_id' | 'status' | 'course_date' | 'duration_min' | 'teacher_id' | 'note' | 'validation_unlocked_until'
>;

export function invalidateCourseCaches(): void {
  invalidateDedupe('courses:range:*');
  invalidateDedupe('sessions:*');
}

/**
 * Marks the refusal as forcable without any condition, so it suits only rules that updateCourse
 * also tests with regleForcee.
 */
function refus(regle: string, message: string): CourseEditResult {
  return { ...refusal(message), blocage: { regle, forcable: true, message } };
}

/** The lessons of a finished session stay as they are, except one that its teacher may still confirm. */
function estFige(statutSession: SessionStatus | undefined, cours: Cours, role: Role | null | undefined): boolean {
  if (statutSession !== 'ended' && statutSession !== 'cancelled') return false;
  if (role === 'admin' || regleForcee(SESSION_FIGEE)) return false;
  // In an ended session, a lesson still scheduled and inside its confirmation window stays
  // editable; one already done, or any lesson of a cancelled session, is frozen.
  const aConfirmer =
    statutSession === 'ended' &&
    cours.status === 'scheduled' &&
    !validationWindowExpired(cours.course_date, cours.validation_unlocked_until, cours.duration_min);
  return !aConfirmer;
}

/** The one road by which the app changes a lesson. */
export async function updateCourse(
  courseId: string,
  changes: CourseChanges,
  context?: CourseEditContext,
): Promise<CourseEditResult> {
  // This object is shared: forced_overlap may be added to it below, and the follow-ups then read
  // it as the full set of written columns.
  const valeurs = valeursDe(changes);
  // An empty edit succeeds without any request, so success here doesn't prove that the lesson
  // exists.
  if (Object.keys(valeurs).length === 0) return { success: true };

  const lecture = await backendClient
    .from('courses')
    .select('id,session_id,status,course_date,duration_min,teacher_id,note,validation_unlocked_until')
    .eq('id', courseId)
    .maybeSingle();
  if (lecture.error) return { ...backendFailure(lecture), blocage: null };
  const cours = lecture.data;
  if (!cours) return { ...refusal(COURS_ABSENT), blocage: null };

  let profDeLaSession: string | null | undefined;
  if (cours.session_id) {
    const session = backendClient.from('sessions').select('id,status,teacher_id').eq('id', cours.session_id);
    const lue = await session.maybeSingle();
    if (lue.error) return { ...backendFailure(lue), blocage: null };
    // If the session row can't be found, its status is undefined, which estFige treats as not
    // frozen, and no teacher is notified.
    profDeLaSession = lue.data?.teacher_id;
    if (estFige(lue.data?.status, cours, context?.actorRole)) {
      // A teacher who was too late may still ask for it to be reopened; the database says the same.
      const tropTard = context?.actorRole === 'teacher' && lue.data?.status === 'ended' && cours.status === 'scheduled';
      // The window needs no second test: for a scheduled lesson of an ended session, estFige
      // returns true only once it has expired. The separate code and the null blocage distinguish
      // this from the forcable refusal below.
      if (tropTard) return { ...refusal('', 'confirmation_locked'), blocage: null };
      return refus(SESSION_FIGEE, SESSION_TERMINEE);
    }
  }

  // Stays undefined only when neither date, duration nor teacher was given. With { teacherId: null
  // } it is null, which still counts as a change and leads to the conflict check.
  const deplace = changes.courseDate ?? changes.durationMin ?? changes.teacherId;
  // The status after the edit counts: a lesson moved and cancelled in one edit takes up no slot
  // and skips the check.
  if (deplace !== undefined && (changes.status ?? cours.status) === 'scheduled') {
    // Tests the lesson as it will be, with new values over stored ones. If only durationMin: 90 is
    // given for a lesson at 17:00, the check covers 90 minutes from 17:00. The lesson itself is
    // excluded, or it would clash with its own present slot.
    const conflit = await findCourseConflict({
      sessionId: cours.session_id,
      teacherId: changes.teacherId || cours.teacher_id,
      dateISO: changes.courseDate || cours.course_date,
      durationMin: changes.durationMin || cours.duration_min || 60,
      excludeCourseId: courseId,
      excludeSessionId: cours.session_id,
    });
    if (conflit.conflict && !regleForcee(PROF_OCCUPE)) {
      return refus(PROF_OCCUPE, conflit.message || 'Conflit de créneau');
    }
    // The search runs even when the rule is forced, so the mark is set only where an overlap was
    // really found.
    if (conflit.conflict) valeurs.forced_overlap = true;
  }

  const attendu = context?.previousStatus;
  const ecriture = backendClient.from('courses').update(valeurs).eq('id', courseId);
  // The expected status is part of the update's own filter, so no change can slip in between a
  // check and the write. If the screen showed scheduled and somebody has since set done, no row
  // matches. Selecting the id brings back the rows written, which is how the empty case below is
  // noticed.
  const ecrite = await ecritureImmediate((attendu ? ecriture.eq('status', attendu) : ecriture).select('id'));
  // The database can refuse by a rule of its own; lireBlocage takes that rule from the error so
  // that the caller gets it in the same form as the refusals above.
  if (ecrite.error) return { ...backendFailure(ecrite), blocage: lireBlocage(ecrite.error) };
  if (ecrite.data.length === 0) return { ...refusal(attendu ? COURS_MODIFIE : COURS_ABSENT), blocage: null };

  invalidateCourseCaches();
  // The lesson is written: the user waits for nothing that follows, and no failure there takes it back.
  const suites = Promise.all([
    context && noterModification(courseId, cours, valeurs, context),
    suivreSession(cours, valeurs, context),
    profDeLaSession && prevenirProfesseur(profDeLaSession, courseId, cours, valeurs, context),
  ]).catch((erreur) => console.error('[courses] after the edit of a lesson:', erreur));
  // What the office forces is allowed only while the operation runs: there, the rest is part of it.
  if (regleForcee(SESSION_FIGEE) || regleForcee(PROF_OCCUPE)) await suites;
  return { success: true };
}

async function noterModification(
  courseId: string,
  cours: Cours,
  changes: Record<string, unknown>,
  { actorId, actorRole, entityLabel, previousStatus }: CourseEditContext,
): Promise<void> {
  const stockees: Record<string, unknown> = { ...cours };
  // Narrows before and after to the columns that differ. Sending status done with an unchanged
  // note logs only the status in both, while changes keeps everything that was sent.
  const change = Object.keys(changes).filter((colonne) => !memeValeur(colonne, stockees[colonne], changes[colonne]));
  await backendClient.from('audit_log').insert({
    actor_id: actorId ?? null,
    actor_role: actorRole ?? null,
    action_type: 'course_update',
    entity_type: 'course',
    entity_id: courseId,
    entity_label: entityLabel ?? null,
    details: {
      previous_status: previousStatus ?? cours.status,
      changes,
      before: Object.fromEntries(change.map((colonne) => [colonne, stockees[colonne] ?? null])),
      after: Object.fromEntries(change.map((colonne) => [colonne, changes[colonne]])),
    },
  });
}

function memeValeur(colonne: string, avant: unknown, apres: unknown): boolean {
  // The same instant can be spelled in two ways: 2025-12-08T17:00:00+00:00 and
  // 2025-12-08T17:00:00.000Z are equal here, though not as strings.
  if (colonne === 'course_date') return Date.parse(String(avant)) === Date.parse(String(apres));
  return avant === apres;
}

/** Keeps the paid number of lessons after a cancellation, then the session's dates in step with its lessons. */
async function suivreSession(cours: Cours, changes: Valeurs, context: CourseEditContext | undefined): Promise<void> {
  const sessionId = cours.session_id;
  if (!sessionId) return;
  // Only the step into cancelled triggers compensation, so saving an already cancelled lesson
  // again doesn't repeat it. It is awaited before the dates are recomputed, which then read the
  // lessons as it left them.
  if (changes.status === 'cancelled' && cours.status !== 'cancelled') {
    const reason = "Compensation suite à annulation manuelle d'un cours";
    const { actorId, actorRole } = context ?? {};
    await preserveSessionQuota(sessionId, null, { actorId, actorRole, reason });
  }
  // A note, a teacher or a duration can't change which days are first and last, so such edits stop
  // here.
  if (!('course_date' in changes || 'status' in changes)) return;
  await recomputeSessionDates(sessionId);
}

/** A lesson that the office takes back will not be paid: its teacher learns of it. */
async function prevenirProfesseur(
  profId: string,
  courseId: string,
  cours: Cours,
  changes: Valeurs,
  context: CourseEditContext | undefined,
): Promise<void> {
  const statut = changes.status;
  if (cours.status !== 'done' || !estDuBureau(context?.actorRole)) return;
  // Here cours.status is still the status before the edit. From done to cancelled sends the
  // notice; from done to absent_unjustified, or an edit without a status, doesn't.
  if (statut === undefined || statut === 'done' || statut === 'absent_unjustified') return;
  const metadata = {
    course_id: courseId,
    previous_status: cours.status,
    new_status: statut,
    actor_role: context?.actorRole,
  };
  const avis = userNotice(profId, {
    category: 'course',
    severity: 'warning',
    title: '⚠ قام المكتب بإلغاء درس محتسب',
    body: `قام المكتب بتغيير حالة درسك (${context?.entityLabel || 'درس'}) إلى "${statut}". لن يُحتسب المبلغ في راتبك بعد الآن. إذا كان لديك سؤال، تواصل مع الدعم.`,
    metadata: withFocusMeta(metadata, courseId, 'course'),
  });
  await tell(avis);
}

/** Lets the session begin on the Paris day of its first lesson and end on that of its last. */
export async function recomputeSessionDates(sessionId: string): Promise<Result> {
  // Cancelled and postponed lessons don't stretch the session. The order by date matters, because
  // the first and last rows are taken as its bounds.
  const [cours, session] = await Promise.all([
    backendClient
      .from('courses')
      .select('id,course_date')
      .eq('session_id', sessionId)
      .notIn('status', ['cancelled', 'reported'])
      .order('course_date'),
    backendClient.from('sessions').select('id,start_date,end_date').eq('id', sessionId).maybeSingle(),
  ]);
  if (cours.error) return backendFailure(cours);
  // The day is that of Paris, not of UTC: a lesson at 2025-12-08T23:30Z falls on 9 December there.
  const jours = cours.data.map(({ course_date }) => jourParis(new Date(course_date)));
  // With no lesson left both bounds are undefined, and the length test below then leaves the
  // stored dates untouched.
  const bornes = { start_date: jours[0], end_date: jours.at(-1) };
  const { start_date, end_date } = session.data ?? {};
  // Most lessons change neither: writing them again would only make every screen load again.
  if (jours.length === 0 || (start_date === bornes.start_date && end_date === bornes.end_date))
    return { success: true };
  return writeNow(backendClient.from('sessions').update(bornes).eq('id', sessionId));
}

/** Office staff may force the rules that refuse an edit, where the page has the dialog for it. */
export function updateCourseWithForcing(
  courseId: string,
  changes: CourseChanges,
  context?: CourseEditContext,
): Promise<CourseEditResult> {
  // Passed as a function because updateCourse asks regleForcee while it runs, so the edit has to
  // run inside avecForcage for a forced rule to count.
  const modifier = () => updateCourse(courseId, changes, context);
  if (!estDuBureau(context?.actorRole)) return modifier();
  const entiteLabel = context?.entityLabel ?? null;
  return avecForcage(
    modifier,
    { operation: 'Modifier un cours', entiteType: 'cours', entiteId: courseId, entiteLabel },
    { erreurDe: (resultat) => (resultat.success ? null : resultat) },
  );
}

/** Sets what became of a past lesson. */
export async function setCourseStatus(
  courseId: string,
  status: LessonStatus,
  note?: string | null,
  context?: CourseEditContext,
): Promise<CourseEditResult> {
  // A null note becomes undefined and is left out of the edit, so the stored note is kept.
  // Clearing it takes updateCourse with note: null.
  const resultat = await updateCourseWithForcing(courseId, { status, note: note ?? undefined }, context);
  // The site looks for students who keep missing their lessons, and warns their families.
  if (resultat.success && status === 'absent_unjustified')
    void tell({ path: '/api/attendance/absences-consecutives', body: {} });
  return resultat;
}
