/*
 * Lets a student begin, resume and hand in work, and read what the teacher sent back. Two separate
 * loads feed the page, the subjects with a recent lesson and the student's work; the pages waiting
 * on the device are then matched against that work. New work and homework rows both go through
 * `commencer`, which opens one sheet. The sheet reports back through `fermer` or `remis`, and
 * these read again what may have changed, so that a row can move from what is to hand in to the
 * history.
 */
import { Camera, ClipboardList, Inbox } from 'lucide-react';
import { type ReactElement, useRef, useState } from 'react';
import type { AuthUser } from '../../core/auth/auth-user';
import { invalidateDedupe } from '../../core/cache/query-cache';
import { getCoursesInRange } from '../../core/lessons/courses-service';
import { fetchStudentSessions } from '../../core/sessions/sessions-service';
import { trueNow } from '../../core/time/true-time';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { EvalExamCard } from '../../programme/placement/eval-exam-card';
import { fetchPlacementTest } from '../../programme/placement/placement-service';
import { BoutonFichiers } from '../../ui/chosen-files';
import { boutonPrincipal, boutonSecond, boutonTexte, carte } from '../../ui/classes';
import { EmptyState } from '../../ui/empty-state';
import { Repliable } from '../../ui/folding';
import { GlypheDevoir } from '../../ui/glyphs';
import { Chargement, EtatListe, LigneErreur } from '../../ui/list-state';
import { MessageEnVue, useMessage } from '../../ui/message';
import { montrerLaSuite } from '../../ui/more-rows';
import { pourEleves } from '../../ui/page-guard';
import { PageHeader } from '../../ui/page-header';
import { Etapes } from '../../ui/steps';
import { useDonnees } from '../../ui/use-donnees';
import { useFocusTarget } from '../../ui/use-focus-target';
import { markCorrectionViewed } from '../correction/corrections-service';
import { DossierCorrection } from '../correction/dossier-correction';
import {
  type FormeEnAttente,
  formeDe,
  formesNouvelles,
  nouvelleForme,
  usePagesEnAttente,
} from '../pages/waiting-pages';
import { type DevoirRendu, pagesRendues, trierDevoirs } from '../records/answers';
import type { StudentHomework } from '../records/homework';
import { askedFor, isPlanned, waitingExams } from '../records/student-exams';
import { fetchStudentWork } from '../records/student-work';
import { titreDevoir } from '../records/titles';
import { EnvoyerDevoir, RendreDevoir } from './hand-in-sheet';
import { DevoirARendre, ExamenARendre, HomeworkHistoryRow } from './homework-rows';
import { TEXTES_MES_DEVOIRS } from './my-homework-texts';
import { type HomeworkSubjectSlot, subjectSlots } from './subject-slots';
import { fichiersProfLabels } from './teacher-files-labels';
import { TravauxEnAttente } from './waiting-work';

/**
 * The page raises this number so that no row with waiting pages is hidden. If the last such row is
 * the sixth, `findLastIndex` gives 5 and six rows show; without any it gives -1, and 0 loses to 3.
 */
const A_RENDRE_VUS = 3;
const RENDUS_VUS = 5;

/**
 * Takes the lessons from eight months back to one day ahead. The extra day lets in a lesson
 * already marked as done before its hour; `subjectSlots` drops those that have not begun.
 */
async function chargerMatieres(studentId: string): Promise<HomeworkSubjectSlot[]> {
  const debut = new Date(trueNow());
  // `setMonth` rolls over where the day does not exist: eight months before 31 October is 31
  // February, which becomes 2 or 3 March. The window is then a few days shorter.
  debut.setMonth(debut.getMonth() - 8);
  const fin = new Date(trueNow());
  fin.setDate(fin.getDate() + 1);
  // Both are needed to choose a receiver, so if either request fails the whole load fails.
  const [cours, sessions] = await Promise.all([
    getCoursesInRange(debut.toISOString(), fin.toISOString(), studentId),
    fetchStudentSessions(studentId),
  ]);
  // The teacher of a group that the student has left takes in no more work.
  const siens = cours.filter(({ sessionId }) => sessions.some(({ id }) => id === sessionId));
  // The sessions go along whole, not only those with lessons: a renewal that has had no lesson yet
  // can already decide who receives the work.
  return subjectSlots(siens, sessions);
}

/** All that the page shows. */
export const lireDevoirs = (studentId: string) =>
  Promise.all([chargerMatieres(studentId), fetchStudentWork(studentId), fetchPlacementTest(studentId)]);

/**
 * What a sheet is opened with. The presence of `devoir` chooses between `RendreDevoir` and
 * `EnvoyerDevoir`, and null in the page's state means that no sheet is open.
 */
interface Feuille {
  /** Of the form. */
  nom: string;
  /**
   * 'ouverte' goes with a form that starts empty, 'prete' with one that already has waiting pages
   * or files just chosen.
   */
  camera: 'ouverte' | 'prete';
  /**
   * Files picked before the sheet opened, with the file button of `Envoi`.
   */
  fichiers?: File[];
  /** Without it, new work. */
  devoir?: StudentHomework;
}

/** A student hands in work, and follows what became of it. */
export default pourEleves(function MyHomeworkPage({ user }: { user: AuthUser }) {
  const langue = useLangueAppli();
  const t = TEXTES_MES_DEVOIRS[langue];
  // Loaded apart from the homework, so that a failure here shows its own error line and leaves the
  // lists below standing.
  const matieres = useDonnees(() => chargerMatieres(user.id), [user.id], ['courses', 'sessions']);
  const devoirs = useDonnees(
    () => fetchStudentWork(user.id),
    [user.id],
    ['book_homeworks', 'book_homework_submissions', 'corrected_exams', 'courses'],
  );
  const [feuille, ouvrir] = useState<Feuille | null>(null);
  // Holds the homework itself and not its id, so a reload while the correction is open does not
  // change what is being read.
  const [lu, lire] = useState<DevoirRendu | null>(null);
  const [message, dire] = useMessage();
  // What waits can be seen, and added to, also where nothing can be read.
  const lus = devoirs.donnees?.homeworks ?? (devoirs.erreur ? [] : null);
  // `lus` is null only while there is neither data nor an error, and `pagesRendues` is not called
  // until then. After a failed load it gets an empty list, so the waiting forms can still be read.
  const { formes, relire } = usePagesEnAttente(lus && pagesRendues(lus));
  // True where a waiting form belongs to this homework. The sorting, the rows and the number of
  // rows shown all rely on it.
  const attend = (devoir: StudentHomework) => formeDe(devoir, formes) !== undefined;
  const { aRendre, rendus } = trierDevoirs(devoirs.donnees ? askedFor(devoirs.donnees, attend) : []);
  // True only once the lessons have been read and gave no subject. While loading or after an error
  // the length is undefined, so the page does not claim that there are no lessons.
  const sansCours = matieres.donnees?.length === 0;
  // Stays unset until the forms are known, which keeps the loading state in place of the buttons:
  // a student should not begin anew before seeing what waits.
  const enAttente = formes && formesNouvelles(formes, user.id, lus ?? []);

  // Shared by both sheets, and spread before `feuille` so that each gets its form's name and
  // camera state too.
  const commun = {
    eleve: user,
    // Pages may have been added or removed in the sheet, so the waiting forms are read again.
    fermer: () => {
      ouvrir(null);
      void relire();
    },
    // The sheet stays up until both reads are back, and only then gives way to the message. The
    // plural starts at two: "1 fichier", "2 fichiers".
    remis: async (nombre: number) => {
      await Promise.all([devoirs.recharger(), relire()]); // or it would still stand among what is to hand in
      ouvrir(null);
      // This confirmation is French in every language.
      dire('emerald', `Devoir envoyé à ton professeur ✅ (${nombre} fichier${nombre > 1 ? 's' : ''})`);
    },
  };
  // The last confirmation is cleared first, or it could be taken for one about the work now begun.
  const commencer = (quoi: Feuille) => {
    dire(null);
    ouvrir(quoi);
  };
  /** The camera comes first, unless pages wait. */
  function rendre(devoir: StudentHomework) {
    const forme = formeDe(devoir, formes);
    // Reusing the name of the waiting form brings its pages back. Without one, the homework's own
    // id names the form.
    commencer({ devoir, nom: forme?.name ?? devoir.id, camera: forme ? 'prete' : 'ouverte' });
  }

  return (
    <div className="flex flex-col gap-4">
      <PageHeader kicker={t.kicker} title={t.title} subtitle={t.subtitle} icon={GlypheDevoir} />
      <EvalExamCard />
      <MessageEnVue message={message} />
      {sansCours && <EmptyState icon={ClipboardList} title={t.noneTitle} description={t.noneDesc} />}
      <section className={`${carte} divide-y divide-line`}>
        {(!sansCours || enAttente?.[0]) && (
          <div className="min-h-40 p-4">
            {(matieres.donnees || matieres.erreur) && enAttente ? (
              <Envoi enAttente={enAttente} envoyer={commencer} relire={relire} />
            ) : (
              <Chargement />
            )}
            {!matieres.donnees && matieres.erreur && <LigneErreur recharger={matieres.recharger} />}
          </div>
        )}
        <ModeDEmploi />
      </section>

      {aRendre.length > 0 && (
        <Liste
          titre={fichiersProfLabels(langue).aRendre}
          vus={Math.max(A_RENDRE_VUS, aRendre.findLastIndex(attend) + 1)}
        >
          {aRendre.map((devoir) =>
            isPlanned(devoir) ? (
              <ExamenARendre key={devoir.id} examen={devoir} attend={attend(devoir)} />
            ) : (
              <DevoirARendre key={devoir.id} devoir={devoir} attend={attend(devoir)} rendre={() => rendre(devoir)} />
            ),
          )}
        </Liste>
      )}
      <EtatListe etat={devoirs} vide={rendus.length === 0 && <EmptyState icon={Inbox} title={t.noHistory} />}>
        <Liste titre={t.historyTitle} vus={Math.max(RENDUS_VUS, rendus.findLastIndex(attend) + 1)}>
          {rendus.map((devoir) => (
            <HomeworkHistoryRow
              key={devoir.id}
              devoir={devoir}
              attend={attend(devoir)}
              completer={() => rendre(devoir)}
              lire={() => {
                lire(devoir);
                // Not awaited: the correction opens at once, without waiting for the visit to be
                // recorded.
                void markCorrectionViewed(devoir.mySubmission.reviewerAttachmentUrl);
              }}
            />
          ))}
        </Liste>
      </EtatListe>

      {feuille?.devoir && <RendreDevoir {...commun} {...feuille} devoir={feuille.devoir} />}
      {feuille && !feuille.devoir && (
        <EnvoyerDevoir
          {...commun}
          {...feuille}
          slots={matieres.donnees}
          examens={{ ...devoirs, donnees: devoirs.donnees && waitingExams(devoirs.donnees) }}
          refuse={() => {
            // The kept lessons and sessions are dropped before the reload, so that it asks anew
            // which subjects and teachers there are instead of repeating the slots just refused.
            invalidateDedupe('courses:*');
            invalidateDedupe('sessions:*');
            void matieres.recharger();
          }}
        />
      )}
      {lu && <Correction devoir={lu} fermer={() => lire(null)} />}
    </div>
  );
});

interface EnvoiProps {
  /**
   * May be empty: the list is then left out and the camera button takes the main style.
   */
  enAttente: readonly FormeEnAttente[];
  /**
   * Called without `devoir`, which makes the page open the sheet for new work. Going on keeps the
   * form's name, while each press on the camera or file button makes a new one, so two pieces of
   * work never share a form.
   */
  envoyer: (quoi: Feuille) => void;
  relire: () => void;
}

/** The two ways to begin new work, below what was begun before. */
function Envoi({ enAttente, envoyer, relire }: EnvoiProps) {
  const t = TEXTES_MES_DEVOIRS[useLangueAppli()];
  const { photo } = useTextesAppli();
  const large = 'w-full wrap-anywhere sm:w-auto';
  return (
    <div className="flex flex-col items-center gap-1">
      {enAttente.length > 0 && (
        <TravauxEnAttente formes={enAttente} continuer={(nom) => envoyer({ nom, camera: 'prete' })} relire={relire} />
      )}
      <button
        type="button"
        onClick={() => envoyer({ nom: nouvelleForme(), camera: 'ouverte' })}
        className={`${enAttente.length > 0 ? boutonSecond : boutonPrincipal} ${large}`}
      >
        <Camera />
        {photo.prendre}
      </button>
      <BoutonFichiers
        texte={t.joinFile}
        ajouter={(fichiers) => envoyer({ nom: nouvelleForme(), camera: 'prete', fichiers })}
        className={boutonTexte}
      />
      <p className="text-center text-sm text-muted">{t.fileHint}</p>
    </div>
  );
}

/**
 * Needs no data, so it shows while the subjects load and also after an error.
 */
function ModeDEmploi() {
  const t = TEXTES_MES_DEVOIRS[useLangueAppli()];
  return (
    <Repliable titre={t.howTitle} sousTitre={t.warn48}>
      <Etapes etapes={t.howSteps} />
      <p className="pt-3 text-sm">
        <b>{t.warn48}</b> {t.warn48b}
      </p>
    </Repliable>
  );
}

interface ListeProps {
  titre: string;
  /** How many rows show before "see more". */
  vus: number;
  /**
   * An array of keyed elements, since the list slices it and compares the keys with the row to be
   * focused. The key must therefore be the homework's id.
   */
  children: ReactElement[];
}

/**
 * Shows the first `vus` rows, with a button that switches between these and the whole list. The
 * button is left out when nothing is hidden, as with three rows and `vus` at 3.
 */
function Liste({ titre, vus, children }: ListeProps) {
  const t = TEXTES_MES_DEVOIRS[useLangueAppli()];
  const { isFocused } = useFocusTarget();
  // A row to be focused must be rendered to be found. With `vus` at 3, a target in fifth place
  // opens the list from the start, one in second place does not. This is decided on the first
  // render only; afterwards the button rules.
  const [tout, setTout] = useState(() => children.slice(vus).some(({ key }) => isFocused(key)));
  // The button and the `ul` are rendered together, so the ref is set by the time of a click.
  const liste = useRef<HTMLUListElement>(null);
  return (
    <section className="flex flex-col gap-2">
      <h2 className="font-semibold">{titre}</h2>
      <ul ref={liste} className={`${carte} divide-y divide-line overflow-hidden`}>
        {tout ? children : children.slice(0, vus)}
      </ul>
      {children.length > vus && (
        <button
          type="button"
          onClick={() => montrerLaSuite(liste.current!, () => setTout(!tout))}
          className={`${boutonTexte} self-center`}
        >
          {tout ? t.seeLess : t.seeMore(children.length - vus)}
        </button>
      )}
    </section>
  );
}

function Correction({ devoir, fermer }: { devoir: DevoirRendu; fermer: () => void }) {
  const langue = useLangueAppli();
  const t = TEXTES_MES_DEVOIRS[langue];
  const titre = titreDevoir(devoir, langue);
  // A correction may be a note without a file; the dossier then gets an empty list of files.
  const { reviewerAttachmentUrl, reviewerNote } = devoir.mySubmission;
  return (
    <DossierCorrection
      open
      readOnly
      title={titre}
      subtitle={t.seeCorrection}
      fileUrls={reviewerAttachmentUrl ? [reviewerAttachmentUrl] : []}
      teacherNote={reviewerNote}
      teacherNoteLabel={t.appreciation}
      downloadName={`${titre} - correction`}
      onClose={fermer}
    />
  );
}
