/*
 * Shows the editor that fits the lesson's tracking and passes what is written up to the parent.
 * The shape was settled when lireLecon read the lesson: lecon.forme picks the structured editor,
 * the reading form or the fields of a template, while suivi carries the current text and comes
 * back through changer. The editors are loaded on demand, so the step suspends until the one it
 * needs is there. Outside the Quran subjects, and unless it is a colleague's session, the next
 * exam is offered too, with a preparation sheet for a single student.
 */
import { type ComponentType, Suspense } from 'react';
import type { Course } from '../../core/lessons/course';
import { nomDe } from '../../core/people/full-name';
import { textPicker } from '../../l10n/langue';
import { estMatiereCoran } from '../../l10n/quran';
import { EnLangue } from '../../l10n/shell/en-langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { Appreciation } from '../../ui/choice';
import { carte } from '../../ui/classes';
import { PartieAttendue } from '../../ui/list-state';
import { Message } from '../../ui/message';
import { surDemande } from '../../ui/on-demand';
import { localizeTemplate, localizeTemplateField } from '../records/legacy-tracking';
import { emptyTrackingV2, isTrackingV2, type TrackingData, trackingKindForSubject } from '../records/tracking-record';
import type { LeconAConfirmer } from './lesson-to-confirm';
import { motsDesNotes } from './students-step';
import { champsDuModele } from './validation-rules';
import { COURSE_VALIDATION_TEXTS } from './validation-texts';

/**
 * The loaders below pick a named export, while surDemande is given an object with the component as
 * default; this wraps the one into the other and keeps the type of the props.
 */
const aCharger = <P extends object>(charger: () => Promise<ComponentType<P>>) =>
  surDemande(async () => ({ default: await charger() }));

const SuiviStructure = aCharger(async () => (await import('../editors/suivi-editor')).SuiviEditor);
const SuiviDuModele = aCharger(async () => (await import('../editors/template-tracking-form')).TemplateTrackingForm);
const SuiviDeLecture = aCharger(async () => (await import('../editors/suivi-lecture-editor')).SuiviLectureForm);
/**
 * This and the preparation sheet sit in a Suspense of their own with an empty fallback: while they
 * load, the editor below can already be used.
 */
const ExamenAuProchainCours = aCharger(
  async () => (await import('../exams/next-course-exam-dialog')).NextCourseExamDialog,
);
const FichePreparation = aCharger(
  async () => (await import('../../programme/panel/preparation-sheet')).FichePreparationDuSuivi,
);

/** While the teacher answers the first questions. */
export function prechargerEditeurs(): void {
  // Loads the structured editor ahead; the others are fetched when they are first drawn. The
  // promise is dropped, as nobody waits for it here.
  void SuiviStructure.precharger();
}

interface Props {
  cours: Course;
  /**
   * Its forme and modele don't follow the typing, so the editor isn't swapped while the teacher
   * writes. A forme of modele without a template shows a warning in place of the fields.
   */
  lecon: LeconAConfirmer;
  actorId: string;
  /**
   * If it isn't in the V2 form, the structured editor starts from an empty record of the subject's
   * kind. That empty record is for display: suivi itself changes with the first edit.
   */
  suivi: TrackingData;
  changer: (suivi: TrackingData) => void;
}

/** The second step: what was studied, and what to prepare. Always in Arabic, as teachers write. */
export function TrackingStep({ cours, lecon, actorId, suivi, changer }: Props) {
  const t = textPicker(COURSE_VALIDATION_TEXTS, useLangueAppli());
  // Null for a group, and also when no member is known. The preparation sheet needs one student's
  // id, and the general mark of the reading form is left out for a group, whose students are
  // marked one by one in StudentsStep.
  const seul = lecon.membres.length === 1 ? lecon.membres[0] : null;
  return (
    <Suspense fallback={<PartieAttendue />}>
      {lecon.repris && <p className="text-sm text-muted">📋 {t.seedPrev}</p>}
      <EnLangue langue="ar">
        {!lecon.pourCollegue && !estMatiereCoran(cours.subject) && (
          <Suspense fallback={null}>
            <ExamenAuProchainCours
              suivi={suivi}
              eleves={lecon.membres.map((membre) => ({ id: membre.id, nom: nomDe(membre) }))}
              teacherId={actorId}
              courseId={cours.id}
              courseAt={cours.date}
              subject={cours.subject}
            />
            {seul && <FichePreparation suivi={suivi} studentId={seul.id} actorId={actorId} courseId={cours.id} />}
          </Suspense>
        )}
        {lecon.forme === 'structure' && (
          <SuiviStructure
            value={isTrackingV2(suivi) ? suivi : emptyTrackingV2(trackingKindForSubject(cours.subject))}
            onChange={(ecrit) => changer({ ...ecrit })}
          />
        )}
        {lecon.forme === 'lecture' && (
          <>
            <SuiviDeLecture value={suivi} onChange={changer} sansSuites={lecon.pourCollegue} />
            {seul && (
              <div className={`${carte} p-3`}>
                <Appreciation
                  libelle={t.generalAppreciation}
                  options={motsDesNotes(t)}
                  valeur={typeof suivi.appreciation === 'string' ? suivi.appreciation : null}
                  changer={(appreciation) => changer({ ...suivi, appreciation: appreciation ?? undefined })}
                />
              </div>
            )}
          </>
        )}
        {lecon.forme === 'modele' && !lecon.modele && <Message ton="amber">{t.noTplWarn}</Message>}
        {lecon.forme === 'modele' && lecon.modele && (
          <>
            <p className="text-sm text-muted">
              {t.tplApplied} {localizeTemplate(lecon.modele, 'ar').name}
            </p>
            <SuiviDuModele
              fields={champsDuModele(lecon.modele).map((champ) => localizeTemplateField(champ, 'ar'))}
              values={suivi}
              onChange={changer}
            />
          </>
        )}
      </EnLangue>
      <p className="text-sm text-muted">{t.saveFinalHint}</p>
    </Suspense>
  );
}
