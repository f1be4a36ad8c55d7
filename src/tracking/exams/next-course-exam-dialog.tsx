/*
 * Plans a level's exam for one or more students, from a button that opens a dialog. The dialog
 * loads the levels, the test papers and the next lesson, then lets the teacher pick a part, a
 * paper and the students. Sending makes one request per student, in turn, and notes each success
 * at once. Students noted for the chosen exam are left out of a further round, so after a partial
 * failure only the others are sent again. When no request is refused, the dialog locks its choices
 * and offers only to close.
 */
import { Flag } from 'lucide-react';
import { useState } from 'react';
import { refusal } from '../../core/client/failure';
import { dateFormat } from '../../l10n/dates';
import { libelleExamen } from '../../l10n/exams';
import { textPicker } from '../../l10n/langue';
import { failureWords } from '../../l10n/shell/failure-words';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { programLevelLabel } from '../../programme/levels/program-levels';
import { fetchLevels, fetchLibraryBooks } from '../../programme/library/library-service';
import { grouperTestsDuNiveau, lireSuivi } from '../../programme/panel/fiche-preparation';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonPrincipal, boutonSecond } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { CaseACocher } from '../../ui/field';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { Message } from '../../ui/message';
import { Suite } from '../../ui/sequence';
import { useIds } from '../../ui/use-brouillon';
import { useDonnees } from '../../ui/use-donnees';
import { useEnvoi } from '../../ui/use-envoi';
import { programmeLabel } from '../editors/suivi-lecture';
import type { TrackingData } from '../records/tracking-record';
import { ChoixDeLExamen, type ExamenChoisi } from './exam-choice';
import { NEXT_COURSE_EXAM_TEXTS } from './next-course-exam-texts';
import { scheduleNextCourseExam } from './next-lesson-exam';
import { fetchNextSessionLesson, type NextLesson } from './next-session-lesson';
import { useExamensPrevus } from './planned-exams';

interface Eleve {
  id: string;
  nom: string;
}

interface Props {
  /** The record as it is being written: its programme and level say which exams there are. */
  suivi: TrackingData;
  eleves: readonly Eleve[];
  teacherId: string;
  /** The lesson that is being confirmed. */
  courseId: string;
  /**
   * Passed on as `since`, and also as the exam's date when there is no next lesson.
   */
  courseAt: string;
  subject: string;
}

/** The button with which a teacher plans a level's exam for the next lesson, and its dialog. */
export function NextCourseExamDialog(props: Props) {
  const t = textPicker(NEXT_COURSE_EXAM_TEXTS, useLangueAppli());
  const [ouvert, setOuvert] = useState(false);
  return (
    <>
      <button type="button" onClick={() => setOuvert(true)} className={boutonSecond}>
        <Flag />
        {t.button}
      </button>
      {ouvert && <Examen {...props} fermer={() => setOuvert(false)} />}
    </>
  );
}

/** In the device's zone, as in the dialog around it. */
const jourEtHeure = dateFormat({
  weekday: 'long',
  day: '2-digit',
  month: 'long',
  hour: '2-digit',
  minute: '2-digit',
});

/**
 * Names one exam of one student, as in "s1,first_half,b7". The same key serves for the request's
 * id and for the entry in `prevus`, so both must be built here. Without a paper the last part is
 * empty.
 */
const examenDe = (studentId: string, { partie, sujet }: ExamenChoisi) => [studentId, partie, sujet?.id].join();

function Examen(props: Props & { fermer: () => void }) {
  const { suivi, eleves, teacherId, courseId, courseAt, subject, fermer } = props;
  // Narrowed to the two languages by which the texts are indexed below; every language but Arabic
  // reads French.
  const langue = useLangueAppli() === 'ar' ? 'ar' : 'fr';
  const t = NEXT_COURSE_EXAM_TEXTS[langue];
  const appli = useTextesAppli();
  // Read from the record as it stands. `niveau` can be null: the dialog then shows a notice in
  // place of the form, and `envoyer` does nothing.
  const lu = lireSuivi(suivi);
  const { niveau, programme } = lu;
  const etat = useDonnees(
    async () => {
      // None of the three needs another's result, so they load together; if one fails, the whole
      // load fails.
      const [niveaux, sujets, prochain] = await Promise.all([
        fetchLevels(),
        fetchLibraryBooks('test'),
        fetchNextSessionLesson(courseId),
      ]);
      return { tests: grouperTestsDuNiveau(lu, niveaux, sujets), prochain };
    },
    [courseId],
    ['books', 'program_levels', 'courses'],
  );
  const [choix, setChoix] = useState<ExamenChoisi | null>(null);
  const envoi = useEnvoi();
  // Ids are asked for by exam key and forgotten only after a round without refusals, so a failed
  // round does not discard them.
  const [idPour, oublierIds] = useIds(`examen:${courseId}`);
  // `sans` lists the students who were unticked, `prevus` the keys of exams already planned.
  // Because exclusions are stored and not selections, a student missing from `sans` counts as
  // ticked.
  const [{ sans, prevus }, garder] = useExamensPrevus(courseId);
  const [fini, setFini] = useState(false);

  // Tied to the current choice: a student who has another part or paper planned does not count as
  // served.
  const aDeja = (id: string) => choix !== null && prevus.includes(examenDe(id, choix));
  const choisis = eleves.filter(({ id }) => !sans.includes(id) && !aDeja(id));
  const tousLOnt = eleves.every(({ id }) => aDeja(id));

  // Goes on after a refusal, so that one student's failure doesn't hold up the next, and gathers
  // the names for a single message. The non-null marks on `sujet` and `niveau` rest on the test in
  // `envoyer`, its only caller.
  async function prevoir(examen: ExamenChoisi, prochain: NextLesson | null) {
    const { partie, sujet } = examen;
    // Without a next lesson the exam is attached to the one being confirmed, and `receiverId` is
    // left undefined.
    const lecon = prochain ?? { id: courseId, date: courseAt };
    const echecs: string[] = [];
    // `choisis` is the list from the render in which sending began, so noting successes during the
    // loop does not shorten it.
    for (const { id: studentId, nom } of choisis) {
      const res = await scheduleNextCourseExam({
        id: idPour(examenDe(studentId, examen)),
        studentId,
        teacherId,
        subject,
        courseId: lecon.id,
        courseAt: lecon.date,
        receiverId: prochain?.teacherId,
        since: courseAt,
        level: String(niveau),
        bookId: sujet!.id,
        bookTitle: sujet!.title,
        title: libelleExamen(niveau!, partie),
        examProgram: lu.cursus,
        examPart: partie,
      });
      // The function form appends to the latest list. Building on the `prevus` of this render
      // would lose the first student's entry when the second is added.
      if (res.success) garder((avant) => ({ prevus: [...avant.prevus, examenDe(studentId, examen)] }));
      else echecs.push(`${nom} : ${failureWords(res.error, appli) || '?'}`);
    }
    // `aDeja` still sees the state from before this round, so nobody is counted twice: one student
    // served earlier and two sent now make 3.
    const nombre = eleves.filter(({ id }) => aDeja(id)).length + choisis.length;
    return echecs.length > 0 ? refusal(t.err + echecs.join(' · ')) : { success: true as const, nombre };
  }

  function envoyer() {
    if (!etat.donnees || niveau === null || !choix?.sujet) return;
    const { prochain } = etat.donnees;
    return envoi.envoyer(() => prevoir(choix, prochain), {
      // A single refusal makes `prevoir` return a failure, so this runs only when every student
      // sent in the round went through.
      reussi: ({ nombre }) => {
        oublierIds();
        setFini(true);
        envoi.dire('emerald', t.ok(nombre));
      },
    });
  }

  // Takes the level as an argument because the caller has ruled out null, which the types inside
  // then rely on.
  function corps(duNiveau: number) {
    // An error takes the place of the form only when there are no data. With both at hand, the
    // error line stands above the form and the choices remain usable.
    if (!etat.donnees)
      return etat.erreur ? <LigneErreur recharger={etat.recharger} /> : <Chargement texte={t.loading} />;
    const { tests, prochain } = etat.donnees;
    const { premiere, deuxieme, rattrapage, autres } = tests;
    // Concerns the level as a whole. A part without papers in a level that has some is reported by
    // `ChoixDeLExamen`.
    if ([premiere, deuxieme, rattrapage, autres].every((sujets) => sujets.length === 0)) return <p>{t.empty}</p>;
    // The students are listed once a part is chosen, and only if there are at least two. The box
    // of a student who already has this exam is ticked and locked, whatever `sans` says.
    return (
      <div className="flex flex-col gap-4">
        {etat.erreur && <LigneErreur recharger={etat.recharger} />}
        <p className="text-sm text-muted">
          {prochain ? t.nextCourse(jourEtHeure(prochain.date, langue)) : t.noNextCourse}
        </p>
        <ChoixDeLExamen niveau={duNiveau} tests={tests} choix={choix} choisir={setChoix} />
        {choix && eleves.length > 1 && (
          <div role="group" aria-label={t.to}>
            <h3 className="text-sm font-semibold">{t.to}</h3>
            {eleves.map(({ id, nom }) => (
              <CaseACocher
                key={id}
                libelle={nom}
                checked={aDeja(id) || !sans.includes(id)}
                disabled={aDeja(id)}
                onChange={(e) =>
                  garder({ sans: e.target.checked ? sans.filter((autre) => autre !== id) : [...sans, id] })
                }
              />
            ))}
          </div>
        )}
      </div>
    );
  }

  // Once `fini` is set, the fieldset disables the choices, the cancel text is withdrawn and the
  // foot holds only the closing button.
  return (
    <Dialogue
      titre={t.button}
      sousTitre={
        niveau !== null && (
          <Suite
            parties={[
              `${t.level} : ${programLevelLabel(niveau, langue)}`,
              programme && (
                <>
                  {t.program} : <bdi>{programmeLabel(programme, langue)}</bdi>
                </>
              ),
            ]}
          />
        )
      }
      fermer={fermer}
      envoi={envoi}
      message={tousLOnt && <Message ton="emerald">{t.ok(eleves.length)}</Message>}
      annuler={fini ? undefined : t.cancel}
      pied={
        fini ? (
          <button type="button" onClick={fermer} className={boutonPrincipal}>
            OK
          </button>
        ) : (
          <BoutonOccupe
            type="button"
            occupe={envoi.occupe}
            texte={t.send}
            texteOccupe={t.sending}
            disabled={!etat.donnees || !choix?.sujet || choisis.length === 0}
            onClick={() => void envoyer()}
          />
        )
      }
    >
      <fieldset disabled={fini} className="contents">
        {niveau === null ? <p>{t.noLevel}</p> : corps(niveau)}
      </fieldset>
    </Dialogue>
  );
}
