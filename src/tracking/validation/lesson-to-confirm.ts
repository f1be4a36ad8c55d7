import { backendClient } from '../../core/backend-client';
import { distincts } from '../../core/client/read-rows';
import { rowsNow } from '../../core/client/write-now';
import type { Course } from '../../core/lessons/course';
import { fetchNames } from '../../core/people/fetch-names';
import { previousTrackingPlan } from '../records/previous-plan';
import { emptyTrackingV2, type TrackingData, trackingKindForSubject } from '../records/tracking-record';
import {
  fetchCourseAbsences,
  fetchCourseTrackings,
  fetchTemplates,
  findTemplateForSubject,
} from '../records/tracking-service';
import type { TrackingTemplate } from '../records/tracking-template';
import {
  type DitDeLEleve,
  type FormeDuSuivi,
  formeDuSuivi,
  elevesDuCours,
  type Membre,
  partCommune,
  suiviRempli,
} from './validation-rules';

/** What is known of a lesson when its teacher begins to write. */
export interface LeconAConfirmer {
  /** Whose lesson it was; more than one make a group. */
  membres: Membre[];
  /** What is written is stored under their names: they are a group, or one who isn't the session's main student today. */
  nommer: boolean;
  /** It is a colleague's session: the student's exams and books are planned there. */
  pourCollegue: boolean;
  /** What was said of each student of a group before. */
  eleves: Record<string, DitDeLEleve>;
  /** The tracking stored for it, else the plan of the last lesson, else an empty one. */
  suivi: TrackingData;
  forme: FormeDuSuivi;
  /** The plan comes from the last lesson. */
  repris: boolean;
  modele: TrackingTemplate | null;
}

/** Its teacher, its main student, then the others. */
async function fetchSession(sessionId: string): Promise<{ teacherId: string | null; membres: Membre[] }> {
  if (!sessionId) return { teacherId: null, membres: [] };
  const [session] = await rowsNow(
    backendClient
      .from('sessions')
      .select(
        'teacher_id, student_id, student:profiles!student_id(first_name, last_name), session_students(student_id, student:profiles!student_id(first_name, last_name))',
      )
      .eq('id', sessionId),
  );
  if (!session) throw new Error('fetchSession: no such session');
  const tous = [session, ...session.session_students];
  const membres = distincts(tous.map(({ student_id }) => student_id)).map((id) => {
    const profil = tous.find((membre) => membre.student_id === id)?.student;
    return { id, firstName: profil?.first_name || '?', lastName: profil?.last_name ?? '' };
  });
  return { teacherId: session.teacher_id, membres };
}

/** Whose lesson it was, also those who have left the session since. */
async function membresDuCours(
  cours: Course,
  inscrits: readonly Membre[],
  stockes: readonly { studentId: string | null }[],
): Promise<Membre[]> {
  const ids = elevesDuCours(
    cours,
    inscrits.map(({ id }) => id),
    stockes,
  );
  const inscrit = (id: string) => inscrits.find((membre) => membre.id === id);
  const partis = await fetchNames(ids.filter((id) => !inscrit(id)));
  return ids.map((id) => inscrit(id) ?? { id, firstName: partis.get(id) ?? '', lastName: '' });
}

/** Rejects when any of it could not be read: whoever writes on without it would write over what is there. */
export async function lireLecon(cours: Course): Promise<LeconAConfirmer> {
  const { id, sessionId, date: courseDate, subject, studentId } = cours;
  const [session, suivis, presences, modeles, plan] = await Promise.all([
    fetchSession(sessionId),
    fetchCourseTrackings(id),
    fetchCourseAbsences(id),
    fetchTemplates(),
    previousTrackingPlan({ sessionId, courseDate, studentId, subject }),
  ]);
  const membres = await membresDuCours(cours, session.membres, [...presences, ...suivis]);
  const groupe = membres.length > 1;
  const deLaClasse = suivis.find((suivi) => !suivi.studentId);
  const deLEleve = (eleve: string) => suivis.find((suivi) => suivi.studentId === eleve);
  const premier = membres.flatMap((membre) => deLEleve(membre.id) ?? [])[0];
  const stocke = groupe ? (premier ?? deLaClasse) : (deLaClasse ?? premier);

  const texte = (valeur: unknown) => (typeof valeur === 'string' ? valeur : '');
  const eleves = membres.map((membre): [string, DitDeLEleve] => {
    const { appreciation, studentMessage } = deLEleve(membre.id)?.data ?? {};
    return [
      membre.id,
      {
        presence: presences.find((presence) => presence.studentId === membre.id)?.status ?? 'present',
        appreciation: texte(appreciation) || null,
        remarque: texte(studentMessage),
      },
    ];
  });
  const lu = stocke && suiviRempli(stocke.data) ? (groupe ? partCommune(stocke.data) : stocke.data) : null;
  const suivi = lu ?? { ...(plan ?? emptyTrackingV2(trackingKindForSubject(subject))) };
  return {
    membres,
    nommer: groupe || membres[0]?.id !== session.membres[0]?.id,
    pourCollegue: session.teacherId !== null && session.teacherId !== cours.teacherId,
    eleves: groupe ? Object.fromEntries(eleves) : {},
    suivi,
    forme: formeDuSuivi(suivi, subject),
    repris: !lu && plan !== null,
    modele: modeles.find((modele) => modele.id === stocke?.templateId) ?? findTemplateForSubject(modeles, subject),
  };
}
