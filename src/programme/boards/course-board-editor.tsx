/*
 * Edits a new or an existing course board in a dialog and saves it. All fields write to one draft,
 * which also holds the text of the board as it was when the writing began. That text is the base
 * for a merge whenever the saved board turns out to be different, on opening or during a save:
 * changes that go together are merged silently, while a clash blocks saving until the teacher
 * picks a side. After a successful save the draft is dropped and the parent gets the board as it
 * now stands.
 */
import { Trash2 } from 'lucide-react';
import { useEffect, useEffectEvent, useState, type KeyboardEvent } from 'react';
import { newUuid } from '../../core/client/query';
import { sameValue } from '../../core/offline/merge';
import { mergedSince } from '../../core/offline/since-filled-in';
import { jourParis } from '../../core/time/paris';
import { trueNow } from '../../core/time/true-time';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonIcone, boutonSecondPetit } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { Champ, ChampListe, ChampTexte } from '../../ui/field';
import { Formulaire } from '../../ui/form';
import { LigneErreur } from '../../ui/list-state';
import { Message } from '../../ui/message';
import { Suite } from '../../ui/sequence';
import { useBrouillon } from '../../ui/use-brouillon';
import type { EtatDonnees } from '../../ui/use-donnees';
import { useEnvoi } from '../../ui/use-envoi';
import { type BoardEntry, type BoardText, boardText, type CourseBoard, courseBoardTitle } from './course-board';
import { saveCourseBoard } from './course-boards-service';
import { COURSE_BOARD_TEXTS } from './course-boards-texts';

export interface BoardStudent {
  id: string;
  name: string;
}

/**
 * The board is read when the editor mounts, and a later change of this prop isn't merged into the
 * draft.
 */
interface Props {
  teacherId: string;
  eleves: EtatDonnees<BoardStudent[]>;
  /** Null: a new one. */
  board: CourseBoard | null;
  onClose: () => void;
  /** What stands there now. */
  onSaved: (board: CourseBoard) => void;
}

export function CourseBoardEditor({ teacherId, eleves, board, onClose, onSaved }: Props) {
  // The draft's key holds the board's id, so each board has its own draft, and all new ones share
  // the key with nothing after the colon. The id of a new board is made with the draft and stays
  // the same however often saving is tried.
  const t = textPicker(COURSE_BOARD_TEXTS, useLangueAppli());
  // Typed during a lesson, while the phone may end the app at any moment.
  const [ecrit, ecrire, oublier] = useBrouillon(`tableau:${board?.id ?? ''}`, () => ({
    id: board?.id ?? newUuid(),
    ...(board ? boardText(board) : { ...VIERGE, courseDate: jourParis(new Date(trueNow())) }),
    /** What the board said when the writing began. */
    was: board ? boardText(board) : undefined,
  }));
  /** What another device has made of it meanwhile, when both have changed the same: the teacher chooses. */
  const [autre, setAutre] = useState<CourseBoard | null>(null);
  // The fields show the draft and not the board, which may hold other text by now.
  const { studentId, courseDate, title, entries, notes } = ecrit;
  // Set by the first try to save, so that a missing student isn't marked as an error before.
  const [essaye, setEssaye] = useState(false);
  const envoi = useEnvoi();

  // Empty while the list loads or after it failed.
  const students = eleves.donnees ?? [];
  // Also true until the students are loaded. The board's own student then gets an extra option
  // below, without which the list couldn't show the current choice.
  const sien = board && !students.some((student) => student.id === board.studentId); // no longer the teacher's
  // Brings the draft up to a newer saved board. Say the title was "A" at the start and the teacher
  // typed "B", while another device changed only the notes: the draft then gets title "B" with the
  // new notes, and the saved text becomes its base. If both changed the title, the draft stays as
  // it is and the teacher is asked.
  function suivre(maintenant: CourseBoard) {
    const was = boardText(maintenant);
    // A draft without a base takes the saved text as its base, so nothing counts as changed on the
    // other side.
    const { merged, clash } = mergedSince(ecrit.was ?? was, boardText(ecrit), was);
    if (clash) setAutre(maintenant);
    else if (!sameValue(was, ecrit.was)) ecrire({ ...merged, was });
  }
  // The draft may be older than what is saved.
  const ouvrir = useEffectEvent(() => board && suivre(board));
  // Runs once, when the dialog opens. The "void" keeps the result from being returned to React,
  // which would take it for a cleanup function.
  useEffect(() => void ouvrir(), []);

  // Settles a clash: either the merge with the teacher's words or the saved text as a whole, which
  // drops what was typed. In both cases the saved text becomes the new base, so the same
  // difference doesn't raise the question again.
  function choisir(maintenant: CourseBoard, garder: boolean) {
    const was = boardText(maintenant);
    ecrire({ ...(garder ? mergedSince(ecrit.was ?? was, boardText(ecrit), was).merged : was), was });
    // Also makes the save button usable again; the next line clears the message left by the last
    // try.
    setAutre(null);
    envoi.dire(null);
  }
  function enregistrer() {
    setEssaye(true);
    // Nothing is sent without a student; the field shows the error, since the try has just been
    // noted.
    if (!studentId) return;
    // Only a new board names its author. An existing one is saved without, as it may be edited by
    // someone else than its author.
    const authorId = board ? undefined : teacherId;
    const reussi = () => {
      oublier();
      // The name is only for display by the parent. It comes from the list, or from the board if
      // its student isn't in there, and may be null.
      const studentName = students.find(({ id }) => id === studentId)?.name ?? (sien ? board.studentName : null);
      onSaved({ ...ecrit, studentName, sentAt: board?.sentAt ?? null, entries: boardText(ecrit).entries });
    };
    // A board that was changed meanwhile goes through suivre, the same merge as on opening. The
    // promise is returned so that the form can follow the send.
    return envoi.envoyer(() => saveCourseBoard({ ...ecrit, authorId }), {
      reussi,
      echec: t.cannotSave,
      entreTemps: suivre,
    });
  }

  // The form wraps the whole dialog, so the button in the footer submits it and versLeSuivant
  // finds all the fields in one form. Saving is disabled while a clash is open, because it would
  // skip the teacher's choice.
  return (
    <Formulaire envoyer={enregistrer}>
      <Dialogue
        titre={`🧾 ${board ? t.editBoard : t.newBoard}`}
        fermer={onClose}
        envoi={envoi}
        annuler={t.cancel}
        oublier={oublier}
        pied={<BoutonOccupe occupe={envoi.occupe} disabled={autre !== null} texte={t.save} texteOccupe="…" />}
      >
        <div className="flex flex-col gap-4">
          {eleves.erreur && <LigneErreur recharger={eleves.recharger} />}
          {autre && (
            <AutreTexte board={autre} garder={() => choisir(autre, true)} prendre={() => choisir(autre, false)} />
          )}
          <div className="grid grid-cols-[repeat(auto-fit,minmax(8.5rem,1fr))] gap-3">
            <ChampListe
              libelle={`${t.student} *`}
              value={studentId}
              onChange={(e) => ecrire({ studentId: e.target.value })}
              erreur={essaye && !studentId ? t.chooseStudent : null}
            >
              <option value="">— Choisir —</option>
              {sien && <option value={board.studentId}>{board.studentName ?? t.student}</option>}
              {students.map((student) => (
                <option key={student.id} value={student.id}>
                  {student.name}
                </option>
              ))}
            </ChampListe>
            <Champ
              libelle={t.courseDate}
              type="date"
              value={courseDate}
              onChange={(e) => ecrire({ courseDate: e.target.value })}
            />
          </div>
          <Champ
            libelle={t.title}
            placeholder="Ex. Vocabulaire de la leçon 4"
            value={title}
            onChange={(e) => ecrire({ title: e.target.value })}
            onKeyDown={versLeSuivant}
          />
          <Mots entries={entries} changer={(suite) => ecrire({ entries: suite })} />
          <ChampTexte libelle={t.notes} value={notes} onChange={(e) => ecrire({ notes: e.target.value })} />
        </div>
      </Dialogue>
    </Formulaire>
  );
}

interface AutreTexteProps {
  board: CourseBoard;
  garder: () => void;
  prendre: () => void;
}

/** What is saved of the board by now, beside what the teacher has typed. */
function AutreTexte({ board, garder, prendre }: AutreTexteProps) {
  const t = textPicker(COURSE_BOARD_TEXTS, useLangueAppli());
  // Empty parts of an entry are left out, so no separator stands beside nothing. The two buttons
  // are of type "button", as this message lies inside the form and they would otherwise submit it.
  return (
    <Message ton="amber" nouveau>
      <p className="font-semibold">{t.changedElsewhere}</p>
      <p className="mt-2 text-muted">{t.savedElsewhere}</p>
      <p>
        <bdi>{courseBoardTitle(board)}</bdi>
      </p>
      <ul>
        {board.entries.map(({ ar, fr, note }, rang) => (
          <li key={rang}>
            <Suite
              parties={[ar, fr, note].filter(Boolean).map((texte) => (
                <bdi key={texte}>{texte}</bdi>
              ))}
            />
          </li>
        ))}
      </ul>
      <p>
        <bdi>{board.notes}</bdi>
      </p>
      <div className="mt-3 flex flex-wrap gap-2">
        <button type="button" onClick={garder} className={boutonSecondPetit}>
          {t.keepMine}
        </button>
        <button type="button" onClick={prendre} className={boutonSecondPetit}>
          {t.takeOther}
        </button>
      </div>
    </Message>
  );
}

/**
 * An empty studentId means that none is chosen yet. The empty date is replaced by the present day
 * in Paris when a new draft is made.
 */
const VIERGE: BoardText = { studentId: '', courseDate: '', title: '', entries: [], notes: '' };
/**
 * Stands in for the row after the last entry. It is never changed: typing copies it into a new
 * entry.
 */
const VIDE: BoardEntry = { ar: '', fr: '', note: '' };

interface MotsProps {
  entries: BoardEntry[];
  /**
   * Gets the whole new list; the one passed in is left untouched.
   */
  changer: (entries: BoardEntry[]) => void;
}

/** The words, and an empty row that waits for the next one. */
function Mots({ entries, changer }: MotsProps) {
  const t = textPicker(COURSE_BOARD_TEXTS, useLangueAppli());
  // A plain function and not a component: a component defined in here would be a new one at each
  // render, and the field would lose the focus at every letter.
  const cellule = (rang: number, champ: keyof BoardEntry, libelle: string, classes: string) => {
    const mot = entries[rang] ?? VIDE;
    // Typing writes to a copy of the list at this position. With 2 entries the waiting row has
    // position 2, so its first letter adds a third entry and a new empty row appears below. The
    // direction follows the text only once there is some, so that the placeholder keeps that of
    // the page.
    return (
      <textarea
        rows={1}
        aria-label={libelle}
        placeholder={libelle}
        enterKeyHint="next"
        dir={mot[champ] ? 'auto' : undefined}
        value={mot[champ]}
        onChange={(e) => changer(Object.assign([...entries], { [rang]: { ...mot, [champ]: e.target.value } }))}
        onKeyDown={versLeSuivant}
        className={`field-sizing-content min-h-12 min-w-0 resize-none bg-surface px-3.5 py-3 text-md -outline-offset-3 placeholder:font-normal placeholder:text-muted ${classes}`}
      />
    );
  };
  // Rows are keyed by position, so the waiting row keeps its field and the focus when it turns
  // into an entry. Only real entries have a note and a remove button.
  return (
    <fieldset className="min-w-0">
      <legend className="mb-1.5 text-sm font-semibold">{t.entries}</legend>
      <ol className="divide-y divide-edge overflow-hidden rounded-control border border-edge bg-surface">
        {[...entries, VIDE].map((_, rang) => (
          <li key={rang}>
            <div className="grid grid-cols-2 gap-px bg-line">
              {cellule(rang, 'ar', t.arabic, 'text-lg font-semibold')}
              {cellule(rang, 'fr', t.translation, '')}
            </div>
            {rang < entries.length && (
              <div className="flex items-center border-t border-line pe-0.5">
                {cellule(rang, 'note', t.note, 'flex-1')}
                <button
                  type="button"
                  aria-label={t.removeRow}
                  title={t.removeRow}
                  onClick={(e) => {
                    // Filters by position and not by content, so of two equal entries only the one
                    // tapped goes.
                    changer(entries.filter((_mot, i) => i !== rang));
                    // A change like any that is typed: from now on a tap beside the dialog doesn't close it.
                    e.currentTarget.dispatchEvent(new Event('input', { bubbles: true }));
                  }}
                  className={`${boutonIcone} -outline-offset-3`}
                >
                  <Trash2 />
                </button>
              </div>
            )}
          </li>
        ))}
      </ol>
      <p className="mt-1.5 text-sm text-muted">{t.rowHint}</p>
    </fieldset>
  );
}

/** Enter leads on to the next text, so that a board is typed without leaving the keys. */
function versLeSuivant(e: KeyboardEvent<HTMLInputElement | HTMLTextAreaElement>): void {
  // Shift+Enter still makes a new line, and an Enter that confirms a word in an input method is
  // left to that method.
  if (e.key !== 'Enter' || e.shiftKey || e.nativeEvent.isComposing) return;
  // Otherwise Enter would submit the form from the title and break the line in a word.
  e.preventDefault();
  // Collected at each key press, in the order of the page, because rows come and go. The list of
  // students is a select and so isn't among them; the field must be inside a form.
  const champs = [...e.currentTarget.form!.querySelectorAll<HTMLElement>('input, textarea')];
  // After the last field there is no next one, and the focus stays where it is.
  champs[champs.indexOf(e.currentTarget) + 1]?.focus();
}
