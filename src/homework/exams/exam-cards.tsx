/*
 * Draws the card of one exam for the student, in one of three forms: still to be taken, copy sent,
 * or corrected. `CarteExamen` chooses the form from the state of the exam, and the forms share
 * smaller pieces for the title, the exam paper, the missing pages and the corrected copy. Nothing
 * is sent or opened here: the buttons call `envoyer` and `lire`, which the caller provides. Pages
 * that wait on the device, told by `attend`, reach all three forms and change which buttons are
 * offered and how they are worded.
 */
import { CircleAlert, Download, Eye, RotateCw } from 'lucide-react';
import type { ReactNode } from 'react';
import { estImage } from '../../core/files/signed-files';
import { useSignataire } from '../../core/files/use-signataire';
import { webAddress } from '../../core/text/web-address';
import { formatFullDate } from '../../l10n/dates';
import { copieEnvoyable, urlTelechargement } from '../../l10n/exams';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { Badge } from '../../ui/badge';
import { boutonPrincipal, boutonSecondPetit, boutonTexte, message } from '../../ui/classes';
import { Repliable } from '../../ui/folding';
import { Isole, TexteLibre } from '../../ui/isolated';
import { Suite } from '../../ui/sequence';
import { Etapes } from '../../ui/steps';
import { Consigne, FichiersDuProf } from '../hand-in/homework-rows';
import { TEXTES_MES_DEVOIRS } from '../hand-in/my-homework-texts';
import { MotPages } from '../pages/waiting-pages';
import { fichiersAttendus } from '../records/answers';
import type { StudentHomework } from '../records/homework';
import type { StudentExam } from '../records/student-exams';
import { niveauExamen, titreDevoir } from '../records/titles';
import { TEXTES_MES_EXAMENS } from './my-exams-texts';

/** The title of an exam; that of a paper taken in class may be missing. */
export function useTitreExamen(): (examen: Pick<StudentExam, 'homework' | 'copy'>) => string {
  // The hooks run once and the function that comes back can be used for many exams. An empty title
  // counts as a missing one: a copy without a title is called by its subject, and without a
  // subject label by the plain word for an exam.
  const langue = useLangueAppli();
  const t = TEXTES_MES_EXAMENS[langue];
  const matiere = useSubjectLabel();
  return ({ homework, copy }) =>
    (homework ? titreDevoir(homework, langue) : copy?.title) || matiere(homework?.subject ?? copy?.subject) || t.exam;
}

interface Props {
  examen: StudentExam;
  /** Pages of the copy wait on this device. */
  attend?: boolean;
  /** Opens the sheet for the copy. */
  envoyer: () => void;
  /** Opens the corrected copy. */
  lire: () => void;
}

export function CarteExamen(props: Props) {
  const { etat, homework } = props.examen;
  // Only the corrected form can do without `homework`, so an exam that has none goes there
  // whatever its state. This check has to stay first: the two forms below rely on a homework that
  // is there. Any state not named here ends in the form for an exam still to be taken.
  if (etat === 'corrige' || !homework) return <ExamenCorrige {...props} />;
  if (etat === 'copie_envoyee') return <CopieEnvoyee {...props} devoir={homework} />;
  return <ExamenAPasser {...props} devoir={homework} />;
}

function Titre({ examen, children }: { examen: StudentExam; children?: ReactNode }) {
  const titre = useTitreExamen()(examen);
  return (
    <div className="min-w-0">
      <h3 className="font-semibold">
        <TexteLibre>{titre}</TexteLibre>
      </h3>
      <div className="text-sm text-muted">{children}</div>
    </div>
  );
}

/** Saves the exam paper, where there is one. */
function Sujet({ devoir, texte, className }: { devoir: StudentHomework; texte: string; className: string }) {
  const resoudre = useSignataire();
  const langue = useLangueAppli();
  // If no usable web address comes out, nothing is drawn, so the cards can place this link without
  // asking whether there is a paper.
  const adresse = webAddress(resoudre(devoir.bookDownloadUrl))?.href;
  if (!adresse) return null;
  return (
    <a href={urlTelechargement(adresse, '')} download data-nom={titreDevoir(devoir, langue)} className={className}>
      <Download />
      {texte}
    </a>
  );
}

/**
 * `devoir` is `examen.homework` once more, but known to be there.
 */
interface DevoirProps extends Props {
  devoir: StudentHomework;
}

/**
 * Without a lesson date the card is a single block with the paper and the send button. With one,
 * these move into two folding parts, one for the preparation and one for what comes after the
 * lesson, and the part that matters now stands first and open.
 */
function ExamenAPasser({ examen, devoir, attend = false, envoyer }: DevoirProps) {
  const langue = useLangueAppli();
  const t = TEXTES_MES_EXAMENS[langue];
  const { courseAt, deadline, attachments } = devoir;
  const prevu = courseAt && t.examOn(formatFullDate(courseAt, langue));
  const limite = deadline && `${t.deadline} ${formatFullDate(deadline, langue)}`;
  /** The exam may have been put off since its pages were photographed. */
  const envoyable = attend || copieEnvoyable(examen.etat);
  // Built once for two places, of which only one is ever drawn: in the head without a lesson date,
  // else in the second part.
  const envoi = (
    <button type="button" disabled={!envoyable} onClick={envoyer} className={`${boutonPrincipal} w-full sm:w-auto`}>
      <MotPages attendent={attend}>{t.sendExam}</MotPages>
    </button>
  );
  const tete = (
    <div className="flex flex-col items-start gap-2 p-4">
      <Titre examen={examen}>
        <Suite parties={[prevu, limite]} />
      </Titre>
      <Consigne devoir={devoir} />
      <FichiersDuProf fichiers={attachments} />
      {!courseAt && (
        <>
          <Sujet devoir={devoir} texte={t.download} className={boutonSecondPetit} />
          {envoi}
        </>
      )}
    </div>
  );
  // The head already holds the paper and the button in this case.
  if (!courseAt) return tete;

  // Pages waiting on the device count as begun, even if the exam itself does not say so. The
  // second part then comes first and open, the preparation is folded, and the paper gets the less
  // prominent button.
  const commence = attend || examen.begun;
  // An exam whose level is not known gets the heading that speaks of the lesson.
  const apres = niveauExamen(devoir) === null ? t.afterLesson : t.afterTitle;
  // `commence` is part of the keys so that React mounts both parts anew when it changes. They then
  // start from the new `ouvert` instead of keeping the state they had before.
  const parties = [
    <Repliable key={`preparation ${commence}`} titre={t.prepTitle} ouvert={!commence}>
      <div className="flex flex-col items-start gap-3">
        <p>{t.prepIntro}</p>
        <Etapes etapes={t.prepSteps} />
        {/* Not a `Message`: it would be read out at each load. */}
        <div className={`${message} border-rose-line bg-rose-soft text-rose-ink`}>
          <CircleAlert />
          <p className="min-w-0 flex-1">
            <b>{t.warnLead}</b> {t.warnBody}
          </p>
        </div>
        <Sujet
          devoir={devoir}
          texte={t.download}
          className={commence ? boutonSecondPetit : `${boutonPrincipal} w-full sm:w-auto`}
        />
      </div>
    </Repliable>,
    <Repliable key={`apres ${commence}`} titre={apres} sousTitre={!envoyable && t.notYet} ouvert={commence}>
      <div className="flex flex-col items-start gap-3">
        <p>{t.afterBody}</p>
        <Etapes etapes={t.afterSteps} />
        {envoi}
      </div>
    </Repliable>,
  ];
  // `toReversed` gives a copy, and the keys tell the parts apart in either order.
  return (
    <div className="divide-y divide-line">
      {tete}
      {commence ? parties.toReversed() : parties}
    </div>
  );
}

/**
 * While the teacher expects more files, the card asks for those and leaves out both the line about
 * waiting and the button for sending again, so there is one way to send and not two.
 */
function CopieEnvoyee({ examen, devoir, attend = false, envoyer, lire }: DevoirProps) {
  const langue = useLangueAppli();
  const t = TEXTES_MES_EXAMENS[langue];
  const remise = devoir.mySubmission;
  // Without a submission this is falsy, and the card says that the copy is waiting.
  const manquants = remise && fichiersAttendus(remise);
  return (
    <div className="flex flex-col items-start gap-2 p-4">
      <Titre examen={examen}>
        <p>
          {t.sentOn} {formatFullDate(remise?.submittedAt, langue)}
        </p>
        {!manquants && <p>{t.waiting}</p>}
      </Titre>
      {manquants && <PagesManquantes attend={attend} envoyer={envoyer} />}
      <FichiersDuProf avecTitre fichiers={devoir.attachments} />
      <div className="flex flex-wrap items-center gap-x-4 gap-y-1">
        <VoirCopie examen={examen} lire={lire} />
        {!manquants && (
          <button type="button" onClick={envoyer} className={`${boutonTexte} -ms-2`}>
            <MotPages attendent={attend} icone={RotateCw}>
              {t.resendExam}
            </MotPages>
          </button>
        )}
        <Sujet devoir={devoir} texte={t.openSubject} className={`${boutonTexte} -ms-2`} />
      </div>
    </div>
  );
}

/** The teacher asks for them. */
function PagesManquantes({ attend, envoyer }: { attend: boolean; envoyer: () => void }) {
  // The words are those of the homework list, so missing pages are described alike for an exam and
  // for other homework.
  const { states, incompleteWarn, addFile } = TEXTES_MES_DEVOIRS[useLangueAppli()];
  return (
    <>
      <Badge color="danger">{states.incomplete}</Badge>
      <p className="text-sm">{incompleteWarn}</p>
      <button type="button" onClick={envoyer} className={boutonSecondPetit}>
        <MotPages attendent={attend}>{addFile}</MotPages>
      </button>
    </>
  );
}

/** Opens the corrected copy, once there is one. */
function VoirCopie({ examen: { corrected }, lire }: { examen: StudentExam; lire: () => void }) {
  const t = TEXTES_MES_EXAMENS[useLangueAppli()];
  // Has to come before the check below, since `every` is true for an empty list.
  if (corrected.length === 0) return null;
  // Three photos are announced as three pages; with a single file among them that is no image, the
  // number is left out.
  const photos = corrected.every((one) => estImage(one)); // how many pages a PDF has is not known here
  return (
    <button type="button" onClick={lire} className={boutonSecondPetit}>
      <Eye />
      {t.seeCorrected}
      {photos && ` · ${t.pages(corrected.length)}`}
    </button>
  );
}

/**
 * Also serves an exam that has only a `copy`, so whatever comes from `homework` is drawn on
 * condition. Sending is offered in two cases: the teacher expects more files, or pages still wait
 * on this device. The first wins when both hold, and otherwise there is no send button. A score of
 * 0 is shown like any other; only null leaves the grade out.
 */
function ExamenCorrige({ examen, attend = false, envoyer, lire }: Props) {
  const langue = useLangueAppli();
  const t = TEXTES_MES_EXAMENS[langue];
  const { homework, copy, day, score, remark } = examen;
  // Undefined without a homework, which leaves only the waiting pages as a reason to offer
  // sending.
  const remise = homework?.mySubmission;
  return (
    <div className="flex flex-col items-start gap-2 p-4">
      <div className="flex w-full flex-wrap items-start gap-x-3">
        <div className="flex-1 basis-40">
          <Titre examen={examen}>
            <Suite parties={[formatFullDate(day, langue), copy?.teacherName && <bdi>{copy.teacherName}</bdi>]} />
          </Titre>
        </div>
        {score !== null && (
          <p className="text-end text-sm text-muted">
            {t.grade}
            <b className="block text-lg text-ink">
              <Isole>{score} / 20</Isole>
            </b>
          </p>
        )}
      </div>
      {remark && (
        <p className="whitespace-pre-line">
          <b>{t.note} :</b> <TexteLibre>{remark}</TexteLibre>
        </p>
      )}
      {remise && fichiersAttendus(remise) ? (
        <PagesManquantes attend={attend} envoyer={envoyer} />
      ) : (
        attend && (
          <button type="button" onClick={envoyer} className={boutonSecondPetit}>
            <MotPages attendent>{t.resendExam}</MotPages>
          </button>
        )
      )}
      {homework && <FichiersDuProf avecTitre fichiers={homework.attachments} />}
      <div className="flex flex-wrap items-center gap-x-4 gap-y-1">
        <VoirCopie examen={examen} lire={lire} />
        {homework && <Sujet devoir={homework} texte={t.openSubject} className={`${boutonTexte} -ms-2`} />}
      </div>
    </div>
  );
}
