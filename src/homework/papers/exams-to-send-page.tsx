/*
 * Lets a teacher give corrected exams back: one tab holds the papers to send, the other those
 * sent, and one search filters both. A tap on a paper to send opens the capture form. A paper
 * written in class first goes through the choice of a student, which yields a target of the same
 * shape without a hand-in. A single state says which of the two is open, so they never show
 * together. After sending, the first list is handed on without that paper, and a message says
 * where a missing mark is given.
 */
import { Check, type LucideIcon, Plus, Send } from 'lucide-react';
import { useState } from 'react';
import { withFocus } from '../../core/notifications/focus-links';
import { nomDe } from '../../core/people/full-name';
import { REALTIME_TABLES_STUDENTS } from '../../core/realtime/realtime-tables';
import { matchesSearch } from '../../core/text/search-match';
import { jourParis } from '../../core/time/paris';
import { trueNow } from '../../core/time/true-time';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { boutonSecondPetit, carte, ligne } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { EmptyState } from '../../ui/empty-state';
import { LienAppli } from '../../ui/links';
import { EtatListe } from '../../ui/list-state';
import { useMessage } from '../../ui/message';
import { pourProfs } from '../../ui/page-guard';
import { PageHeader } from '../../ui/page-header';
import { ChampRecherche } from '../../ui/search-field';
import { Onglets } from '../../ui/tabs';
import { useDonnees } from '../../ui/use-donnees';
import { DossierCorrection } from '../correction/dossier-correction';
import { TEXTES_MES_EXAMENS } from '../exams/my-exams-texts';
import { EnvoyerFichierEleve } from '../giving/send-files';
import { SEND_FILES_TEXTS } from '../giving/send-files-texts';
import { ListeEleves } from '../giving/student-choice';
import { REPRENDRE } from '../pages/pages-texts';
import { usePagesEnAttente } from '../pages/waiting-pages';
import { type ExamToSend, fetchExamsToSend, fetchTeacherSentExams, type SentExam } from './corrected-exams-service';
import { LigneAEnvoyer, LigneEnvoyee } from './exam-rows';
import { EXAMS_TO_SEND_TEXTS } from './exams-to-send-texts';
import { fetchPaperStudents } from './paper-students';
import { type ExamSendTarget, CorrectedExamCapture, estRetour, retourDe } from './return-sheet';

/**
 * Given to the reads of both lists. It stands outside the component, so that each render passes
 * the same array.
 */
const TABLES = ['corrected_exams', 'book_homeworks', 'book_homework_submissions'] as const;

/** Corrected papers go back to their students here, by photo. */
export default pourProfs(function ExamsToSendPage({ user }) {
  const langue = useLangueAppli();
  const t = textPicker(EXAMS_TO_SEND_TEXTS, langue);
  const aEnvoyer = useDonnees(() => fetchExamsToSend(user.id), [user.id], TABLES);
  const envoyes = useDonnees(() => fetchTeacherSentExams(user.id), [user.id], TABLES);
  // The addresses of the pages already sent go along; they are undefined until that list has been
  // read.
  const { formes, relire } = usePagesEnAttente(envoyes.donnees?.flatMap(({ photoUrls }) => photoUrls));
  // Forms are matched by name alone, which retourDe builds from the hand-in's id, or from the
  // student's where there is none. Until the forms are known, no paper counts as waiting.
  const attend = (cible: Parameters<typeof retourDe>[0]) => (formes ?? []).some(({ name }) => name === retourDe(cible));
  const [onglet, setOnglet] = useState<'todo' | 'sent'>('todo');
  const [recherche, setRecherche] = useState('');
  // Null closes both sheets, 'papier' opens the choice of the student, and a target opens the
  // capture form. The way back from the form sets 'papier' again, and is offered only when the
  // target has no hand-in.
  const [cible, setCible] = useState<ExamSendTarget | 'papier' | null>(null);
  // The sent paper being read. Its viewer stays mounted and is opened by this value, hence the
  // empty fallbacks for its fields while it is null.
  const [lu, setLu] = useState<SentExam | null>(null);
  const matiere = useSubjectLabel();
  const [message, dire] = useMessage();

  // Generic, so that each list keeps its own type of paper. A list that hasn't been read gives an
  // empty result too, which is why the count for the search field looks at the list itself first.
  const trouver = <T extends ExamToSend | SentExam>(liste: T[] | null) =>
    (liste ?? []).filter(({ studentName, subject }) => matchesSearch(recherche, [studentName, subject]));
  const [trouves, trouvesEnvoyes] = [trouver(aEnvoyer.donnees), trouver(envoyes.donnees)];
  // Counts the whole list, whatever the search: with 12 papers of which 3 are found, the tab still
  // says (12). An empty list gives (0), and one that hasn't been read gives the text alone.
  const compte = (texte: string, liste: unknown[] | null) => (liste ? `${texte} (${liste.length})` : texte);

  // Papers with a hand-in have rows of their own, in either list, so their forms are set aside by
  // name. Any other return form counts as a paper written in class. With forms for hand-in h1 and
  // student s1, and h1 in a list, it is s1 that makes the last row offer to resume.
  const avecRemise = [...(aEnvoyer.donnees ?? []), ...(envoyes.donnees ?? [])].filter((une) => une.submissionId);
  /** Pages of an exam held in class wait: it has no line of its own. */
  const papierAttend = (formes ?? []).some(
    ({ name }) => estRetour(name) && !avecRemise.some((une) => retourDe(une) === name),
  );
  // Tells two kinds of emptiness apart: the list has papers but the search fits none of them, or
  // there is nothing in it.
  const vide = (liste: unknown[] | null, icon: LucideIcon, rien: string) => (
    <EmptyState icon={icon} title={liste?.length ? textPicker(SEND_FILES_TEXTS, langue).aucunTrouve : rien} />
  );

  return (
    <div className="flex flex-col gap-4">
      <PageHeader
        kicker={t.kicker}
        title={t.title}
        subtitle={t.subtitle}
        icon={Send}
        actions={<EnvoyerFichierEleve teacherId={user.id} natureParDefaut="examen" />}
      />
      {message}
      <Onglets
        libelle={t.title}
        onglets={[
          { cle: 'todo', texte: compte(t.tabTodo, aEnvoyer.donnees) },
          { cle: 'sent', texte: compte(t.tabSent, envoyes.donnees) },
        ]}
        ouvert={onglet}
        ouvrir={setOnglet}
      >
        <div className="flex flex-col gap-4">
          <ChampRecherche
            trouves={onglet === 'todo' ? aEnvoyer.donnees && trouves.length : envoyes.donnees && trouvesEnvoyes.length}
            libelle={t.search}
            value={recherche}
            onChange={(e) => setRecherche(e.target.value)}
          />
          {onglet === 'todo' ? (
            <>
              <EtatListe etat={aEnvoyer} vide={trouves.length === 0 && vide(aEnvoyer.donnees, Check, t.emptyTodo)}>
                {null}
              </EtatListe>
              {/* Drawn before the list, the way to a paper exam would move under the finger. */}
              {(aEnvoyer.donnees || aEnvoyer.erreur) && (
                <ul className={`${carte} divide-y divide-line`}>
                  {trouves.map((examen) => (
                    <LigneAEnvoyer
                      key={examen.submissionId}
                      examen={examen}
                      attend={attend(examen)}
                      ouvrir={() => setCible(examen)}
                    />
                  ))}
                  <li>
                    <button type="button" onClick={() => setCible('papier')} className={`${ligne} -outline-offset-3`}>
                      <span className="grid size-10 shrink-0 place-items-center rounded-full border border-dashed border-blue text-blue">
                        <Plus />
                      </span>
                      <span>
                        <b className="block text-blue">{t.paperExam}</b>
                        <span className={`text-sm ${papierAttend ? 'text-blue-ink' : 'text-muted'}`}>
                          {papierAttend ? REPRENDRE[langue] : t.paperHint}
                        </span>
                      </span>
                    </button>
                  </li>
                </ul>
              )}
            </>
          ) : (
            <EtatListe etat={envoyes} vide={trouvesEnvoyes.length === 0 && vide(envoyes.donnees, Send, t.emptySent)}>
              <ul className={`${carte} divide-y divide-line`}>
                {trouvesEnvoyes.map((copie) => (
                  <LigneEnvoyee
                    key={copie.id}
                    copie={copie}
                    collegue={copie.teacherId === user.id ? null : copie.teacherName}
                    ouvrir={() => setLu(copie)}
                  />
                ))}
              </ul>
            </EtatListe>
          )}
        </div>
      </Onglets>

      {cible === 'papier' && (
        <PaperExamStudentPicker
          teacherId={user.id}
          attend={(studentId) => attend({ submissionId: null, studentId })}
          choisir={setCible}
          fermer={() => setCible(null)}
        />
      )}
      {cible && cible !== 'papier' && (
        <CorrectedExamCapture
          cible={cible}
          teacher={{ id: user.id, name: nomDe(user) }}
          retour={cible.submissionId ? undefined : () => setCible('papier')}
          envoye={(envoyee) => {
            setCible(null);
            // Compared by hand-in: after h1 is sent, a list of h1, h2 and h3 is passed on as h2
            // and h3, without waiting for a new read.
            aEnvoyer.anticiper(
              (aEnvoyer.donnees ?? []).filter(({ submissionId }) => submissionId !== envoyee.submissionId),
            );
            // A null markedBy means that nobody gives this student's marks any more, so none is
            // asked for. An undefined one passes the test and is treated like the teacher's own. A
            // score of 0 is a mark, and gets the plain message.
            if (envoyee.score === null && envoyee.markedBy !== null) dire('emerald', <SansNote cible={envoyee} />);
            else dire('emerald', t.sentOk, 5_000);
          }}
          fermer={() => {
            // Photos may have been added or removed while the form was open, so the waiting forms
            // are read again for the rows to follow.
            setCible(null);
            void relire();
          }}
        />
      )}
      <DossierCorrection
        open={lu !== null}
        readOnly
        onClose={() => setLu(null)}
        title={[lu?.studentName, matiere(lu?.subject)].filter(Boolean).join(' · ')}
        fileUrls={lu?.photoUrls ?? []}
        teacherNote={lu?.teacherNote}
        teacherNoteLabel={TEXTES_MES_EXAMENS[langue].note}
      />
    </div>
  );
});

/** The paper has gone back; its mark is given where the student's work or marks are. */
function SansNote({ cible: { submissionId, studentId, markedBy } }: { cible: ExamSendTarget }) {
  // A colleague's mark gets a sentence and no link, as it isn't this teacher's to give. Otherwise
  // the link leads to the homework page for a hand-in, or to the student among the teacher's own
  // for a paper written in class.
  const t = textPicker(EXAMS_TO_SEND_TEXTS, useLangueAppli());
  return (
    <>
      <p>
        {t.sentOk} {markedBy === 'colleague' ? t.noteDuCollegue : t.noteAPart}
      </p>
      {markedBy !== 'colleague' && (
        <LienAppli
          href={submissionId ? '/homework' : withFocus('/my-students', studentId)}
          className={`${boutonSecondPetit} mt-2`}
        >
          {t.donnerNote}
        </LienAppli>
      )}
    </>
  );
}

interface ChoisirProps {
  teacherId: string;
  /** Whether pages of a student's paper wait on this device. */
  attend: (studentId: string) => boolean;
  /**
   * Receives a complete target, not just a student: the page stores it as it is, and that replaces
   * this dialog with the capture form.
   */
  choisir: (cible: ExamSendTarget) => void;
  fermer: () => void;
}

/** An exam held in class: whose? */
function PaperExamStudentPicker({ teacherId, attend, choisir, fermer }: ChoisirProps) {
  const langue = useLangueAppli();
  const t = textPicker(EXAMS_TO_SEND_TEXTS, langue);
  // Lessons are watched besides the students' tables, because one given in a colleague's place can
  // add a student here. The target built below starts from the student's first subject, or null,
  // and today's date in Paris; the form can change both. Its markedBy travels along, to settle
  // which message follows the sending.
  const eleves = useDonnees(() => fetchPaperStudents(teacherId), [teacherId], [...REALTIME_TABLES_STUDENTS, 'courses']);
  return (
    <Dialogue titre={t.chooseStudent} sousTitre={t.paperHint} fermer={fermer}>
      <ListeEleves
        etat={eleves}
        remarque={({ id }) => attend(id) && <span className="text-blue-ink">{REPRENDRE[langue]}</span>}
        choisir={(eleve) =>
          choisir({
            studentId: eleve.id,
            studentName: nomDe(eleve),
            subject: eleve.subjects[0] ?? null,
            title: null,
            examDate: jourParis(new Date(trueNow())),
            homeworkId: null,
            submissionId: null,
            returnedAt: null,
            score: null,
            markedBy: eleve.markedBy,
            studentPhotoUrls: [],
          })
        }
      />
    </Dialogue>
  );
}
