/*
 * Shows a student their exams grouped by state, and opens from there either the sheet for handing
 * in a copy or the view of a corrected one. The list is not kept in state: each render derives it
 * from the loaded work, the forms that still wait and the current time. Two nullable states decide
 * which dialog is mounted, one for the exam to send and one for the exam being read. After a
 * successful send, the work and the waiting forms are both reloaded before the sheet closes. An
 * exam that the focus target points to opens by itself, once.
 */
import { CalendarClock, CircleCheck, ClipboardPen, FileCheck, Send, type LucideIcon } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import type { AuthUser } from '../../core/auth/auth-user';
import { nomDe } from '../../core/people/full-name';
import { formatFullDate } from '../../l10n/dates';
import type { EtatExamen } from '../../l10n/exams';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { carte } from '../../ui/classes';
import { EmptyState } from '../../ui/empty-state';
import { EtatListe } from '../../ui/list-state';
import { MessageEnVue, useMessage } from '../../ui/message';
import { pourEleves } from '../../ui/page-guard';
import { PageHeader } from '../../ui/page-header';
import { useDonnees } from '../../ui/use-donnees';
import { useFocusTarget } from '../../ui/use-focus-target';
import { useMaintenant } from '../../ui/use-maintenant';
import { markCorrectionViewed } from '../correction/corrections-service';
import { DossierCorrection } from '../correction/dossier-correction';
import { FeuilleDePages } from '../pages/pages-sheet';
import { formeDe, usePagesEnAttente } from '../pages/waiting-pages';
import { pagesRendues } from '../records/answers';
import { markExamViewed } from '../records/corrected-exams';
import type { StudentHomework } from '../records/homework';
import { submitHomework } from '../records/homework-service';
import { type StudentExam, studentExams } from '../records/student-exams';
import { fetchStudentWork } from '../records/student-work';
import { CarteExamen, useTitreExamen } from './exam-cards';
import { TEXTES_MES_EXAMENS } from './my-exams-texts';

const CONFIRMATION_MS = 5_000;

/** What is due comes first. */
const GROUPES: [EtatExamen, LucideIcon, string][] = [
  ['a_passer', ClipboardPen, 'text-amber-ink'],
  ['programme', CalendarClock, 'text-gold-ink'],
  ['copie_envoyee', Send, 'text-blue-ink rtl:-scale-x-100'],
  ['corrige', CircleCheck, 'text-emerald-ink'],
];

/** A student's exams, from the teacher's plan to the corrected copy. */
export default pourEleves(function MyExamsPage({ user }: { user: AuthUser }) {
  const t = TEXTES_MES_EXAMENS[useLangueAppli()];
  const devoirs = useDonnees(
    () => fetchStudentWork(user.id),
    [user.id],
    ['book_homeworks', 'book_homework_submissions', 'corrected_exams', 'courses'],
  );
  // Until the work has loaded, a falsy value goes in here instead of the handed-in pages. The
  // resulting `formes` decide both whether an exam waits and under which name its sheet opens.
  const { formes, relire } = usePagesEnAttente(devoirs.donnees && pagesRendues(devoirs.donnees.homeworks));
  // The same test goes to `studentExams` and to the cards, so the list and the buttons judge a
  // waiting form alike.
  const attend = (devoir: StudentHomework) => formeDe(devoir, formes) !== undefined;
  // The name is worked out at the click and kept, so it stays the same while the sheet is open
  // even if `formes` changes.
  const [aEnvoyer, envoyer] = useState<Pick<EnvoyerProps, 'nom' | 'devoir'> | null>(null);
  const [lu, montrer] = useState<StudentExam | null>(null);
  const [message, dire] = useMessage();

  // The dialog opens first and the marks are sent without being awaited, so reading never waits
  // for the network.
  function lire(examen: StudentExam) {
    montrer(examen);
    // A copy that already has a viewing time is not marked again. An exam without a copy passes
    // this test at each opening.
    if (examen.copy?.viewedAt) return;
    void markCorrectionViewed(examen.corrected[0]);
    if (examen.copy) void markExamViewed(examen.copy.id);
  }

  // One time per render goes into `studentExams`, so every exam in the list is judged at the same
  // moment.
  const maintenant = useMaintenant(60_000);
  const examens = devoirs.donnees ? studentExams(devoirs.donnees, attend, new Date(maintenant)) : [];
  const { isFocused } = useFocusTarget();
  // The target may name the exam or its copy. An exam without a copy is passed over, as there is
  // nothing corrected to open.
  const vise = examens.find(({ id, copy }) => copy && (isFocused(id) || isFocused(copy.id)));
  const dejaVise = useRef(false);
  // There is no dependency list because the exam can only be found once the data is there, some
  // renders later. The ref then stops all further runs: without it, closing the dialog would cause
  // a render and open it again.
  useEffect(() => {
    if (!vise || dejaVise.current) return;
    dejaVise.current = true;
    lire(vise);
  });

  return (
    <div className="mx-auto flex w-full max-w-2xl flex-col gap-4">
      <PageHeader kicker={t.kicker} title={t.title} subtitle={t.subtitle} icon={FileCheck} />
      <MessageEnVue message={message} />
      <EtatListe
        etat={devoirs}
        vide={examens.length === 0 && <EmptyState icon={FileCheck} title={t.empty} description={t.emptyDesc} />}
      >
        {GROUPES.map(([etat, Signe, couleur]) => {
          // A state without exams gives an empty group, which shows no heading at all.
          const groupe = examens.filter((examen) => examen.etat === etat);
          return (
            groupe.length > 0 && (
              <section key={etat} className="flex flex-col gap-2 pt-2">
                <h2 className="flex items-center gap-2 font-semibold wrap-anywhere">
                  <Signe className={couleur} />
                  {t.groups[etat]} · {groupe.length}
                </h2>
                <ul className={`${carte} divide-y divide-line overflow-hidden`}>
                  {groupe.map((examen) => (
                    <li key={examen.id}>
                      <CarteExamen
                        examen={examen}
                        attend={examen.homework?.id === examen.id && attend(examen.homework)}
                        envoyer={() => {
                          dire(null);
                          // The card may call this only for an exam that has a homework; one held
                          // on paper has none.
                          const devoir = examen.homework!;
                          // A form that already waits keeps its name, so the sheet reopens under
                          // it. Otherwise the homework's id serves as the name.
                          envoyer({ devoir, nom: formeDe(devoir, formes)?.name ?? devoir.id });
                        }}
                        lire={() => lire(examen)}
                      />
                    </li>
                  ))}
                </ul>
              </section>
            )
          );
        })}
      </EtatListe>

      {aEnvoyer && (
        <ExamCopyDialog
          {...aEnvoyer}
          eleve={user}
          fermer={() => {
            // Closing without sending still rereads the forms, since the sheet may have changed
            // what waits.
            envoyer(null);
            void relire();
          }}
          remis={async () => {
            await Promise.all([devoirs.recharger(), relire()]); // or it would still stand among what is to hand in
            envoyer(null);
            dire('emerald', t.sentOk, CONFIRMATION_MS);
          }}
        />
      )}
      {lu && <CopieCorrigee examen={lu} fermer={() => montrer(null)} />}
    </div>
  );
});

/**
 * The page's state holds only `nom` and `devoir`; the other props are added when the sheet is
 * rendered.
 */
interface EnvoyerProps {
  /** Of the form. */
  nom: string;
  devoir: StudentHomework;
  eleve: AuthUser;
  fermer: () => void;
  /**
   * Returns a promise because the page reloads its data before it closes the sheet.
   */
  remis: () => Promise<void>;
}

/** The sheet for an exam's copy. It begins with the pages that were sent before. */
function ExamCopyDialog({ nom, devoir, eleve, fermer, remis }: EnvoyerProps) {
  const t = TEXTES_MES_EXAMENS[useLangueAppli()];
  const titre = useTitreExamen();
  // Frozen at the first render, as there is no setter. The reload after a send can bring a new
  // submission while the sheet is still mounted, and the list shown as sent must stay the one
  // given to `submitHomework`.
  const [before] = useState(() => devoir.mySubmission?.attachmentUrls ?? []);
  return (
    <FeuilleDePages
      titre={titre({ homework: devoir, copy: null })}
      sousTitre={() => nomDe(eleve)}
      nom={nom}
      envoyees={before}
      textePhoto={t.takePhoto}
      texteFichiers={t.fromGallery}
      texteEnvoyer={t.sendExam}
      sansPage={t.noPhoto}
      aide={t.checkBefore}
      remettre={(pages, { at }) => submitHomework({ homework: devoir, studentId: eleve.id, pages, before, at })}
      remis={remis}
      fermer={fermer}
    />
  );
}

/**
 * Read only. Empty parts of the subtitle are dropped before the join, so without a teacher's name
 * the date stands alone, with no dot after it.
 */
function CopieCorrigee({ examen, fermer }: { examen: StudentExam; fermer: () => void }) {
  const langue = useLangueAppli();
  const t = TEXTES_MES_EXAMENS[langue];
  const titre = useTitreExamen()(examen);
  return (
    <DossierCorrection
      open
      readOnly
      title={titre}
      subtitle={[formatFullDate(examen.day, langue), examen.copy?.teacherName].filter(Boolean).join(' · ')}
      fileUrls={examen.corrected}
      teacherNote={examen.remark}
      teacherNoteLabel={t.note}
      downloadName={`${titre} - correction`}
      onClose={fermer}
    />
  );
}
