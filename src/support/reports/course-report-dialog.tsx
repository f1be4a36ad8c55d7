/*
 * Lets a student report that a teacher was absent or late, in two steps held by `cours`: while it
 * is null the dialog lists the lessons open to a report, and once one is picked it shows the form
 * for it. Sending goes through `envoi`, which also drives the buttons and the confirmation; on
 * success the kept ids are dropped and `onSent` is called. The bottom of the file writes a
 * lesson's line, with how long ago it began, for both steps.
 */
import { ChevronRight } from 'lucide-react';
import { useState } from 'react';
import type { Course } from '../../core/lessons/course';
import { trueNow } from '../../core/time/true-time';
import { formatCourseStart } from '../../l10n/lesson-times';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { Badge } from '../../ui/badge';
import { BoutonOccupe } from '../../ui/busy-button';
import { Puces } from '../../ui/choice';
import { boutonTexte, carte, ligne } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { LuEnFamille } from '../../ui/family-reads';
import { Champ, ChampTexte } from '../../ui/field';
import { Formulaire } from '../../ui/form';
import { Message } from '../../ui/message';
import { Suite } from '../../ui/sequence';
import { useIds } from '../../ui/use-brouillon';
import { useEnvoi } from '../../ui/use-envoi';
import { createCourseReport, REPORT_TYPES, type CourseReport, type ReportType } from './course-report-service';
import { textesSignalementCours } from './course-report-texts';
import {
  courseReportWindow,
  REPORT_CLOSES_AFTER_H,
  REPORT_OPENS_AFTER_MIN,
  reportableCourses,
} from './course-report-window';

/** How long the confirmation stands before the dialog closes. */
const LECTURE_MS = 1_500;

type Cours = Pick<Course, 'id' | 'date' | 'durationMin' | 'status' | 'subject' | 'teacherName'>;

interface Props {
  courses: readonly Cours[];
  studentId: string;
  /** What the student has reported already, by lesson. */
  alreadyReported?: Readonly<Record<string, readonly CourseReport['type'][]>>;
  onClose: () => void;
  /** The report is made, and the user has read so. */
  onSent: () => void;
}

/** Tells the office that a teacher was absent or late. */
export function CourseReportDialog({ courses, studentId, alreadyReported = {}, onClose, onSent }: Props) {
  const t = textesSignalementCours[useLangueAppli()];
  // Null while the list is shown; setting it moves the dialog to the form.
  const [cours, setCours] = useState<Cours | null>(null);
  const [type, setType] = useState<ReportType | null>(null); // it accuses somebody: nothing is chosen at first
  // Kept as the field's text, and turned into a number only on sending, for a late teacher.
  const [minutes, setMinutes] = useState('15');
  const [commentaire, setCommentaire] = useState('');
  const envoi = useEnvoi();
  // One id for each lesson and reason. `createCourseReport` takes a second try with the same id as
  // a correction of the first, but one with a new id as a duplicate, so a retry must not draw a
  // fresh id.
  const [idPour, oublierIds] = useIds(`signalement:${studentId}`);

  // A lesson without an entry counts as not reported.
  const signale = (id: string, quoi: ReportType) => alreadyReported[id]?.includes(quoi) ?? false;

  // The reason is cleared because it was meant for the former lesson, and may already be reported
  // for this one. Minutes and comment stay as typed.
  function choisir(choisi: Cours) {
    setCours(choisi);
    setType(null);
  }

  // Also takes away the message of the last attempt, which was about the lesson being left.
  function changerDeCours() {
    setCours(null);
    envoi.dire(null);
  }

  function envoyer() {
    // Nothing is sent without both; this also lets the lines below use them as non-null.
    if (!cours || !type) return;
    // Minutes go along only for a late teacher, even if the field was filled before the reason
    // changed. A comment of blanks alone is left out.
    const signalement = {
      id: idPour(`${cours.id} ${type}`),
      courseId: cours.id,
      studentId,
      type,
      lateMinutes: type === 'teacher_late' ? Number(minutes) : undefined,
      comment: commentaire.trim() || undefined,
    };
    return envoi.envoyer(() => createCourseReport(signalement), {
      dit: t.sent,
      lecture: LECTURE_MS,
      // The ids are forgotten on success only. After a failure the report may be stored all the
      // same, and the next try needs its id to find it.
      reussi: () => {
        oublierIds();
        onSent();
      },
      echec: t.error,
    });
  }

  // Matters only while no lesson is picked: one already chosen stays on screen even if it drops
  // out of this list. `createCourseReport` checks the time again on sending.
  const offerts = reportableCourses(courses);
  return (
    <Formulaire envoyer={envoyer}>
      <Dialogue
        titre={t.title}
        fermer={onClose}
        retour={cours ? changerDeCours : onClose}
        envoi={envoi}
        pied={
          cours && (
            <>
              <button type="button" disabled={envoi.occupe || envoi.fait} onClick={onClose} className={boutonTexte}>
                {t.cancel}
              </button>
              <BoutonOccupe occupe={envoi.occupe} disabled={envoi.fait || !type} texte={t.send} texteOccupe={t.send} />
            </>
          )
        }
      >
        <div className="flex flex-col gap-4">
          <Message ton="amber">{t.rule(REPORT_OPENS_AFTER_MIN, REPORT_CLOSES_AFTER_H)}</Message>
          {cours && (
            <div className="flex flex-col gap-4">
              <div className={`${carte} flex flex-col items-start px-4 pt-3`}>
                <LigneCours cours={cours} />
                <button type="button" onClick={changerDeCours} className={`${boutonTexte} -ms-2`}>
                  {t.back}
                </button>
              </div>
              <Puces
                libelle={t.typeTitle}
                options={REPORT_TYPES.map((valeur) => {
                  // Whatever is not an absence is labelled late, which holds for the two values of
                  // `REPORT_TYPES`; a third would need its own text here.
                  const texte = valeur === 'teacher_absent' ? t.absent : t.late;
                  const deja = signale(cours.id, valeur);
                  // A reason already reported stays in view, marked as such, so that the student
                  // sees why it is not on offer.
                  return { valeur, texte: deja ? `${texte} (${t.already})` : texte, ferme: deja };
                })}
                valeur={type}
                changer={setType}
              />
              {type === 'teacher_late' && (
                <Champ
                  libelle={t.lateMinutes}
                  type="number"
                  maxLength={3}
                  value={minutes}
                  onChange={(e) => setMinutes(e.target.value)}
                />
              )}
              <LuEnFamille eleve={studentId} />
              <ChampTexte
                libelle={t.comment}
                placeholder={t.commentPh}
                value={commentaire}
                onChange={(e) => setCommentaire(e.target.value)}
              />
            </div>
          )}
          {!cours && offerts.length === 0 && (
            <div className="text-center text-muted">
              <p className="font-semibold text-ink">{t.none}</p>
              <p className="mt-1">{t.noneRule(REPORT_OPENS_AFTER_MIN, REPORT_CLOSES_AFTER_H)}</p>
            </div>
          )}
          {!cours && offerts.length > 0 && (
            <div>
              <h3 className="mb-1.5 text-sm font-semibold">{t.pick}</h3>
              <div className={`${carte} divide-y divide-line`}>
                {offerts.map((offert) => (
                  <button key={offert.id} type="button" onClick={() => choisir(offert)} className={ligne}>
                    <LigneCours cours={offert} />
                    <ChevronRight className="ms-auto text-muted rtl:-scale-x-100" />
                  </button>
                ))}
              </div>
            </div>
          )}
        </div>
      </Dialogue>
    </Formulaire>
  );
}

/**
 * Built of spans because in the list it stands inside a button, where HTML allows no block
 * elements.
 */
function LigneCours({ cours }: { cours: Cours }) {
  const langue = useLangueAppli();
  const t = textesSignalementCours[langue];
  const matiere = useSubjectLabel();
  return (
    <span className="min-w-0">
      <span className="font-semibold">
        {t.courseOf} {formatCourseStart(cours.date, langue)}
      </span>{' '}
      <Badge color="warning">{depuis(cours, langue)}</Badge>
      <Suite
        parties={[matiere(cours.subject), cours.teacherName && <bdi>{cours.teacherName}</bdi>]}
        className="text-sm text-muted"
      />
    </span>
  );
}

/** How long ago a lesson began, or that it still runs. */
function depuis(cours: Cours, langue: keyof typeof textesSignalementCours): string {
  const t = textesSignalementCours[langue];
  // May be missing when there is no window; the text then falls back to the time since the start.
  const fin = courseReportWindow(cours.date, cours.durationMin)?.endsAt;
  if (fin && trueNow() < fin.getTime()) return t.inProgress;
  // At least 1, so that a lesson begun 20 seconds ago does not read as 0 minutes.
  const minutes = Math.max(1, Math.round((trueNow() - Date.parse(cours.date)) / 60_000));
  // Hours are rounded, not cut: 59 minutes stay minutes, 89 give 1 hour and 90 give 2.
  return minutes < 60 ? t.agoMin(minutes) : t.agoH(Math.round(minutes / 60));
}
