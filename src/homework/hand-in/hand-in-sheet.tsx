/*
 * Two sheets by which a student hands in pages: one for work that exists, one for work that may
 * first have to be created. Both leave the pages to `FeuilleDePages` and give it a `remettre`
 * function, whose result says whether the hand-in succeeded. For the second sheet the path is
 * either a named exam and its pages, or a subject, a new record and then the pages. Its choices
 * are kept in a draft, and they are locked when a try has created the work or ended unclear, so
 * that a further try is for the same work.
 */
import { Plus } from 'lucide-react';
import { useState } from 'react';
import type { AuthUser } from '../../core/auth/auth-user';
import { mayBeDone, refusal } from '../../core/client/failure';
import { newUuid } from '../../core/client/query';
import { draftOf } from '../../core/files/kept-pages';
import { nomDe } from '../../core/people/full-name';
import { formatRemise } from '../../l10n/dates';
import type { Langue } from '../../l10n/langue';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { Puces, Segments } from '../../ui/choice';
import { boutonTexte } from '../../ui/classes';
import { Champ, ChampListe } from '../../ui/field';
import { useBrouillon } from '../../ui/use-brouillon';
import { TEXTES_MES_EXAMENS } from '../exams/my-exams-texts';
import { type ExamenChoisi, type ExamensAttendus, QuelExamen, useExamenNomme } from '../exams/which-exam';
import { FeuilleDePages } from '../pages/pages-sheet';
import type { HomeworkKind, StudentHomework } from '../records/homework';
import { createStudentHomework, submitHomework } from '../records/homework-service';
import { titreDevoir } from '../records/titles';
import { TEXTES_MES_DEVOIRS } from './my-homework-texts';
import type { HomeworkSubjectSlot } from './subject-slots';

interface Props {
  /** Of the form, see `FeuilleDePages`. */
  nom: string;
  eleve: AuthUser;
  camera: 'ouverte' | 'prete';
  /** Chosen before the sheet. */
  fichiers?: readonly File[];
  remis: (nombre: number) => Promise<void>;
  fermer: () => void;
}

interface RendreProps extends Props {
  devoir: StudentHomework;
}

const texteEnvoyer = (kind: HomeworkKind, langue: Langue) =>
  kind === 'examen' ? TEXTES_MES_EXAMENS[langue].sendExam : TEXTES_MES_DEVOIRS[langue].sendBtn;

/** Hands in pages for homework that is there already; they join those that have arrived. */
export function RendreDevoir({ devoir, nom, eleve, fichiers, camera, remis, fermer }: RendreProps) {
  const langue = useLangueAppli();
  const t = TEXTES_MES_DEVOIRS[langue];
  // Taken once, when the sheet opens. `devoir` may be refreshed while it is open, and pages from a
  // try whose answer was lost would then be counted as earlier ones. Opened with two pages, the
  // sheet goes on passing those two, even if the work lists five by now.
  const [before] = useState(() => devoir.mySubmission?.attachmentUrls ?? []);
  return (
    <FeuilleDePages
      titre={titreDevoir(devoir, langue)}
      sousTitre={() => nomDe(eleve)}
      nom={nom}
      envoyees={before}
      choisies={fichiers}
      camera={camera}
      texteFichiers={t.addFile}
      texteEnvoyer={texteEnvoyer(devoir.kind, langue)}
      sansPage={t.addFileToSend}
      remettre={(pages, { at }) => submitHomework({ homework: devoir, studentId: eleve.id, pages, before, at })}
      remis={remis}
      fermer={fermer}
    />
  );
}

/** From this many subjects on, a list takes less room than chips. */
const EN_LISTE = 5;

interface NouveauProps extends Props {
  /** Null while they can't be read: the pages wait until then. */
  slots: HomeworkSubjectSlot[] | null;
  examens: ExamensAttendus;
  /** The backend refuses it: the subject may have another teacher by now. */
  refuse: () => void;
}

/** What is chosen and typed. */
export interface NouveauTravail {
  /** Empty at first. */
  matiere: string;
  kind: HomeworkKind;
  title: string;
  /** Asked for where exams wait. */
  examen: ExamenChoisi;
}

/** Hands in an exam that waits, or work that no teacher has set down: it is attached to the latest lesson of a subject. */
export function EnvoyerDevoir({ nom, slots, examens, refuse, eleve, fichiers, camera, remis, fermer }: NouveauProps) {
  const { id: studentId } = eleve;
  const langue = useLangueAppli();
  const t = TEXTES_MES_DEVOIRS[langue];
  const { pasDeReseau } = useTextesAppli();
  // Kept like the pages: the phone may end the app behind its own camera.
  const [{ matiere, kind, title, examen }, ecrire] = useBrouillon<NouveauTravail>(draftOf(nom), () => ({
    matiere: slots?.length === 1 ? slots[0]!.subject : '',
    kind: 'devoir',
    title: '',
    examen: null,
  }));
  /** A try may have arrived, or a part of it: the work stays what it is. */
  const [parti, setParti] = useState(false);
  // Looked up at each render and not stored: a subject from the draft that is no longer among the
  // slots gives undefined and has to be chosen again. The result is also undefined while `slots`
  // is null.
  const slot = slots?.find(({ subject }) => subject === matiere);

  // Called for homework too, since a hook can't stand behind a condition; its result is then
  // dropped. The exam in the draft is left alone, so switching to homework and back finds it
  // again.
  const attendu = useExamenNomme(examens, examen);
  const { nomme, manque } = kind === 'examen' ? attendu : { nomme: null, manque: null };

  async function remettre(pages: string[], { id, at }: { id: string; at: string }) {
    // A named exam exists already, so the pages go straight to it, and neither subject nor title
    // is used.
    if (nomme) {
      const rendu = await submitHomework({ homework: nomme, studentId, pages, at });
      // A success or a clear refusal leaves the fields open; an unclear end locks them.
      setParti(!rendu.success && mayBeDone(rendu));
      return rendu;
    }
    if (!slot) return refusal(t.errSubject);
    // A title of spaces counts as none. For homework in 'Maths' it becomes 'Devoir — Maths', with
    // the French word in whichever language the app runs.
    const sujet = title.trim() || `${kind === 'examen' ? 'Examen' : 'Devoir'} — ${slot.subject}`;
    // `slot` is spread last and adds the subject and the lesson; the id is the one that the sheet
    // passes in.
    let homework = { id, studentId, kind, title: sujet, ...slot };
    let creation = await createStudentHomework(homework);
    // The creation is repeated just once. `homework` itself is replaced, because `submitHomework`
    // below has to use the id under which the record was created.
    if (!creation.success && creation.code === 'duplicate') {
      homework = { ...homework, id: newUuid() }; // the phone has ended the app, and the form was filled in anew
      creation = await createStudentHomework(homework);
    }
    // Locks as soon as the record exists or may exist, even if the pages fail afterwards: another
    // subject would otherwise mean another work.
    setParti(creation.success || mayBeDone(creation));
    // Left out when the outcome is unclear, as that says nothing about the subject.
    if (!creation.success && !mayBeDone(creation)) refuse();
    // Pages need a record to belong to, so they are sent after a confirmed creation. The fallback
    // text covers a failure whose `error` is empty.
    return creation.success
      ? submitHomework({ homework, studentId, pages, at })
      : { ...creation, error: creation.error || t.errCreate };
  }

  // Null slots leave nothing to choose from, hence the network message; with slots there, the
  // student is asked to choose. The exam's own gap goes before this one in `manque ??
  // sansMatiere`.
  const sansMatiere = nomme || slot ? null : { texte: slots ? t.chooseSubjectFirst : pasDeReseau, champ: 'matiere' };
  // Subject and title appear when no exam is named and the exam question has no gap left. For an
  // exam, that question is therefore settled first.
  return (
    <FeuilleDePages
      titre={t.sendCard}
      sousTitre={() => nomDe(eleve)}
      nom={nom}
      choisies={fichiers}
      camera={camera}
      texteFichiers={t.addFile}
      texteEnvoyer={texteEnvoyer(kind, langue)}
      sansPage={t.addFileToSend}
      manque={manque ?? sansMatiere}
      remettre={remettre}
      remis={remis}
      fermer={fermer}
    >
      <fieldset disabled={parti} className="flex min-w-0 flex-col gap-5">
        <div className="flex flex-col gap-1.5">
          <Segments
            libelle={t.kindLabel}
            options={(['devoir', 'examen'] as const).map((valeur) => ({ valeur, texte: t.kinds[valeur] }))}
            valeur={kind}
            changer={(choisi) => ecrire({ kind: choisi })}
          />
          <p className="text-sm text-muted">{t.kindHints[kind]}</p>
        </div>
        {kind === 'examen' && (
          <QuelExamen examens={examens} choisi={examen} choisir={(choisi) => ecrire({ examen: choisi })} />
        )}
        {!nomme && !manque && (
          <>
            {slots && <Matiere slots={slots} slot={slot} choisir={(choisie) => ecrire({ matiere: choisie })} />}
            <Titre valeur={title} changer={(tape) => ecrire({ title: tape })} />
          </>
        )}
      </fieldset>
    </FeuilleDePages>
  );
}

interface MatiereProps {
  slots: HomeworkSubjectSlot[];
  slot: HomeworkSubjectSlot | undefined;
  /**
   * Gets an empty string from the list's first option, which takes the choice back.
   */
  choisir: (matiere: string) => void;
}

function Matiere({ slots, slot, choisir }: MatiereProps) {
  const langue = useLangueAppli();
  const t = TEXTES_MES_DEVOIRS[langue];
  const nomDe = useSubjectLabel();
  // The stored subject is the value and the label just the text, so the choice still finds its
  // slot after a change of language. Four subjects make chips, five make a list.
  const options = slots.map(({ subject }) => ({ valeur: subject, texte: nomDe(subject) }));
  return (
    <div className="flex flex-col gap-1.5">
      {options.length < EN_LISTE ? (
        <Puces
          name="matiere"
          libelle={t.subjectLabel}
          options={options}
          valeur={slot?.subject ?? null}
          changer={choisir}
        />
      ) : (
        <ChampListe
          name="matiere"
          libelle={t.subjectLabel}
          value={slot?.subject ?? ''}
          onChange={(e) => choisir(e.target.value)}
        >
          <option value="">{t.chooseSubject}</option>
          {options.map(({ valeur, texte }) => (
            <option key={valeur} value={valeur}>
              {texte}
            </option>
          ))}
        </ChampListe>
      )}
      {slot && (
        <p className="text-sm text-muted">
          {t.attachedTo} <b className="text-ink">{formatRemise(slot.courseAt, langue)}</b>
          {slot.teacherName && (
            <span className="block">
              {t.teacher}{' '}
              <b className="text-ink">
                <bdi>{slot.teacherName}</bdi>
              </b>
            </span>
          )}
        </p>
      )}
    </div>
  );
}

function Titre({ valeur, changer }: { valeur: string; changer: (titre: string) => void }) {
  const t = TEXTES_MES_DEVOIRS[useLangueAppli()];
  // Starts open if the draft brought a title, or that text would be sent while hidden behind the
  // button. It stays open when the text is deleted.
  const [ouvert, setOuvert] = useState(valeur !== '');
  if (!ouvert) {
    return (
      <button type="button" onClick={() => setOuvert(true)} className={`${boutonTexte} -ms-2 self-start`}>
        <Plus />
        {t.titleLabel}
      </button>
    );
  }
  return (
    <Champ
      autoFocus
      libelle={t.titleLabel}
      placeholder={t.titlePh}
      maxLength={200}
      value={valeur}
      onChange={(e) => changer(e.target.value)}
    />
  );
}
