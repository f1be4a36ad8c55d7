/*
 * Shows the form in which a student gives a lesson one star rating per criterion and an optional
 * comment. The answers live in a draft tied to the student and the lesson. Sending first checks
 * that each criterion has its stars, then hands the draft and the ids to rateCourse. On success
 * the draft is forgotten, the parent is told and the dialog asks to be closed; on failure a
 * message is chosen from the error code.
 */
import { useState } from 'react';
import type { Failure, FailureCode } from '../../core/client/failure';
import { newUuid } from '../../core/client/query';
import { formatDateLongue } from '../../l10n/dates';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { BoutonOccupe } from '../../ui/busy-button';
import { carte } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { LuEnFamille } from '../../ui/family-reads';
import { ChampTexte } from '../../ui/field';
import { Formulaire } from '../../ui/form';
import { Message } from '../../ui/message';
import { useBrouillon } from '../../ui/use-brouillon';
import { useEnvoi } from '../../ui/use-envoi';
import { rateCourse, CRITERES_NOTATION, type RatingRefusal } from './course-rating-service';
import { COURSE_RATING_TEXTS } from './course-rating-texts';
import { StarRatingInput } from './star-rating-input';

/**
 * Serves both the field's limit and the counter beside it, so a count such as "12/1000" agrees
 * with where typing stops.
 */
const COMMENTAIRE_MAX = 1000;

interface Props {
  courseId: string;
  studentId: string;
  teacherId: string;
  teacherName: string;
  courseDate: string;
  /** In the user's language; may be empty. */
  subject: string;
  onClose: () => void;
  /**
   * Called on success only, just before onClose, which is also the dialog's way out when nothing
   * was sent.
   */
  onRated?: () => void;
}

/** Lets a student rate a lesson that has taken place. */
export function CourseRatingDialog(props: Props) {
  const { courseId, studentId, teacherId, teacherName, courseDate, subject, onClose, onRated } = props;
  const langue = useLangueAppli();
  const t = COURSE_RATING_TEXTS[langue];
  // The id is made with the draft and not at sending, so a retry carries the same one. Zero means
  // that no star was given yet; envoyer stops before such a value is sent.
  const [avis, ecrire, oublier] = useBrouillon(`avis:${studentId}:${courseId}`, () => ({
    id: newUuid(),
    punctuality: 0,
    pedagogy: 0,
    patience: 0,
    connection: 0,
    comment: '',
  }));
  const [essaye, setEssaye] = useState(false);
  const envoi = useEnvoi();
  // Worked out again at each render: with punctuality at 4 and the rest at 0 it lists the other
  // three, and it shrinks as stars are given.
  const manquent = CRITERES_NOTATION.filter((critere) => avis[critere] === 0);

  function motif({ code, error }: Failure<FailureCode | RatingRefusal>): string {
    if (code === 'duplicate') return t.err_already;
    if (code === 'rating_over') return t.err_window;
    // Failures without a text of their own show the error they came with, or "?" when that is
    // empty, so the message is never blank.
    return code === 'lesson_not_done' ? t.err_status : error || '?';
  }

  function envoyer() {
    // Set before the check, because it is what makes the missing criteria and the required message
    // show. Until the first try nothing is marked.
    setEssaye(true);
    if (manquent.length > 0) return;
    return envoi.envoyer(() => rateCourse({ ...avis, courseId, studentId, teacherId }), {
      reussi: () => {
        // The draft goes before the callbacks run, so that opening the dialog for this lesson
        // again doesn't bring back answers already sent.
        oublier();
        onRated?.();
        onClose();
      },
      echec: motif,
    });
  }

  return (
    <Formulaire envoyer={envoyer} marques={essaye ? manquent : []}>
      <Dialogue
        titre={t.title}
        sousTitre={t.subtitle}
        fermer={onClose}
        envoi={envoi}
        message={essaye && manquent.length > 0 && <Message ton="rose">{t.err_required}</Message>}
        annuler={t.cancel}
        oublier={oublier}
        pied={<BoutonOccupe occupe={envoi.occupe} texte={t.submit} texteOccupe={t.sending} />}
      >
        <div className="flex flex-col gap-4">
          <div className={`${carte} px-4 py-3`}>
            <p className="font-semibold">
              <bdi>{teacherName}</bdi>
            </p>
            <p className="text-sm text-muted">
              {subject && `${subject} • `}
              {formatDateLongue(courseDate, langue)}
            </p>
          </div>
          {CRITERES_NOTATION.map((critere) => (
            <StarRatingInput
              key={critere}
              name={critere}
              label={t[critere]}
              value={avis[critere]}
              onChange={(note) => ecrire({ [critere]: note })}
            />
          ))}
          <LuEnFamille eleve={studentId} />
          <ChampTexte
            libelle={t.comment}
            placeholder={t.placeholder}
            aide={`${avis.comment.length}/${COMMENTAIRE_MAX}`}
            maxLength={COMMENTAIRE_MAX}
            value={avis.comment}
            onChange={(e) => ecrire({ comment: e.target.value })}
          />
        </div>
      </Dialogue>
    </Formulaire>
  );
}
