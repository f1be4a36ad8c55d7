/*
 * Shows a teacher's boards as drafts and sent ones, and carries out what the teacher does with
 * each: printing, editing, sending or deleting. The list comes from the boards service, and the
 * teacher's students are loaded beside it, both to fill in missing names and to serve the editor.
 * Sending and deleting go from a card through the service, and success leads back to a reload of
 * the list. A saved board is put into the list first and reloaded afterwards.
 */
import { type LucideIcon, Pencil, Plus, Printer, Send, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { afficherAlerte } from '../../core/alerts';
import type { Result } from '../../core/client/query';
import { fullName } from '../../core/people/full-name';
import { REALTIME_TABLES_STUDENTS } from '../../core/realtime/realtime-tables';
import { fetchTeacherStudents } from '../../core/sessions/sessions-service';
import { formatShortDate } from '../../l10n/dates';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { Badge } from '../../ui/badge';
import { BoutonOccupe } from '../../ui/busy-button';
import { SectionCard } from '../../ui/cards';
import { boutonIcone, boutonSecond, boutonSecondPetit } from '../../ui/classes';
import { confirmer } from '../../ui/confirm';
import { EtatListe } from '../../ui/list-state';
import { Suite } from '../../ui/sequence';
import { useDonnees } from '../../ui/use-donnees';
import { useEnvoi } from '../../ui/use-envoi';
import { type CourseBoard, courseBoardTitle } from './course-board';
import { type BoardStudent, CourseBoardEditor } from './course-board-editor';
import { deleteCourseBoard, fetchTeacherBoards, sendCourseBoard } from './course-boards-service';
import { COURSE_BOARD_TEXTS } from './course-boards-texts';
import { printCourseBoard } from './print-course-board';

/** The boards of a teacher: the drafts, and those that students have got. */
export function CourseBoardsTab({ teacherId }: { teacherId: string }) {
  const t = textPicker(COURSE_BOARD_TEXTS, useLangueAppli());
  const etat = useDonnees(() => fetchTeacherBoards(teacherId), [teacherId], ['course_boards']);
  const eleves = useDonnees(() => chargerEleves(teacherId), [teacherId], REALTIME_TABLES_STUDENTS);
  // Null keeps the editor closed, 'nouveau' opens it without a board, and a board opens it on that
  // one. The board is held as it was when the button was pressed; a later reload of the list
  // doesn't replace it here.
  const [ouvert, setOuvert] = useState<CourseBoard | 'nouveau' | null>(null);

  const tableaux = (etat.donnees ?? []).map((board) => ({
    ...board,
    // A new board that waits on the device may name somebody whose profile wasn't read yet.
    studentName: board.studentName ?? eleves.donnees?.find(({ id }) => id === board.studentId)?.name ?? null,
  }));
  // The two tests are opposites, so a board stands in one group and not in both. Filtering keeps
  // the order of the service, the newest first.
  const brouillons = tableaux.filter(({ sentAt }) => !sentAt);
  const envoyes = tableaux.filter(({ sentAt }) => sentAt);
  const cartes = (boards: CourseBoard[]) => (
    <ul className="divide-y divide-line">
      {boards.map((board) => (
        <CourseBoardCard key={board.id} board={board} onEdit={() => setOuvert(board)} onChanged={etat.recharger} />
      ))}
    </ul>
  );
  return (
    <>
      <p className="text-muted">{t.hint}</p>
      <button type="button" onClick={() => setOuvert('nouveau')} className={`${boutonSecond} sm:self-start`}>
        <Plus />
        {t.newBoard}
      </button>
      <EtatListe etat={etat}>
        {brouillons.length > 0 && (
          <SectionCard title={`${t.drafts} — ${brouillons.length}`} headerAccent="gold" padded={false}>
            {cartes(brouillons)}
          </SectionCard>
        )}
        <SectionCard title={`${t.sent} — ${envoyes.length}`} padded={false}>
          {envoyes.length > 0 ? cartes(envoyes) : <p className="p-4 text-muted">{t.noneSent}</p>}
        </SectionCard>
      </EtatListe>
      {ouvert && (
        <CourseBoardEditor
          teacherId={teacherId}
          eleves={eleves}
          board={ouvert === 'nouveau' ? null : ouvert}
          onClose={() => setOuvert(null)}
          onSaved={(ecrit) => {
            // What was just saved is shown without waiting for the reload. With A and B in the
            // list, a saved B takes its own place, while an unknown C goes to the front, where the
            // newest belongs: C, A, B. A list that hasn't loaded counts as empty.
            const avant = etat.donnees ?? [];
            const connu = avant.some(({ id }) => id === ecrit.id);
            etat.anticiper(connu ? avant.map((un) => (un.id === ecrit.id ? ecrit : un)) : [ecrit, ...avant]);
            setOuvert(null);
            etat.recharger();
          }}
        />
      )}
    </>
  );
}

/**
 * A student without first and last name goes by the email: `||` also passes over an empty string,
 * which `??` would keep. Nothing is caught here, so a failed read reaches `useDonnees`.
 */
async function chargerEleves(teacherId: string): Promise<BoardStudent[]> {
  const eleves = await fetchTeacherStudents(teacherId);
  return eleves.map(({ id, firstName, lastName, email }) => ({ id, name: fullName(firstName, lastName) || email }));
}

interface CardProps {
  board: CourseBoard;
  onEdit: () => void;
  onChanged: () => Promise<void>;
}

/**
 * Each card has its own `useEnvoi`, so a running action holds up the edit, send and delete buttons
 * of this board alone. Printing stays possible, as it writes nothing.
 */
function CourseBoardCard({ board, onEdit, onChanged }: CardProps) {
  const langue = useLangueAppli();
  const t = textPicker(COURSE_BOARD_TEXTS, langue);
  const { occupe, envoyer } = useEnvoi();
  const { id, studentName, entries, sentAt } = board;

  // Sending and deleting both pass through here. On success `envoyer` is given the reload to run,
  // which moves or removes the card; on failure the list stays as it is and the error is shown.
  async function faire(action: () => Promise<Result>) {
    const res = await envoyer(action, { reussi: onChanged });
    if (!res.success) afficherAlerte(res.error);
  }
  // Nothing is deleted before the teacher agrees. The question can name a board without a title
  // too, as `courseBoardTitle` falls back to the day of the lesson.
  async function supprimer() {
    const question = { titre: 'Supprimer ce tableau ?', texte: courseBoardTitle(board), bouton: t.delete };
    if (await confirmer(question)) await faire(() => deleteCourseBoard(id));
  }

  // Only a draft has the send button, and only a sent board shows a date, in Arabic or else in
  // French. The entries handed over for sending are those on the screen; the service prefers the
  // stored ones when it finds the row.
  return (
    <li className="flex flex-wrap items-center gap-x-3 gap-y-1 px-4 py-3">
      <div className="min-w-0 flex-1 basis-56">
        <h3 className="flex flex-wrap items-center gap-x-2.5 font-semibold">
          <bdi>{courseBoardTitle(board)}</bdi>
          {!sentAt && <Badge color="warning">{t.draft}</Badge>}
        </h3>
        <Suite
          className="text-sm text-muted"
          parties={[
            <bdi key="eleve">{studentName ?? t.student}</bdi>,
            t.words(entries.length),
            sentAt && `${t.sentOn}${formatShortDate(sentAt, langue === 'ar' ? 'ar' : 'fr')}`,
          ]}
        />
      </div>
      <div className="-mx-2 flex flex-wrap items-center gap-1">
        <Outil icone={Printer} libelle={t.print} onClick={() => printCourseBoard(board, langue)} />
        <Outil icone={Pencil} libelle={t.edit} disabled={occupe} onClick={onEdit} />
        {!sentAt && (
          <BoutonOccupe
            type="button"
            occupe={occupe}
            icone={<Send className="size-4 rtl:-scale-x-100" />}
            texte={t.send}
            texteOccupe={t.send}
            onClick={() => void faire(() => sendCourseBoard(board))}
            className={boutonSecondPetit}
          />
        )}
        <Outil icone={Trash2} libelle={t.delete} disabled={occupe} onClick={() => void supprimer()} />
      </div>
    </li>
  );
}

interface OutilProps {
  icone: LucideIcon;
  libelle: string;
  disabled?: boolean;
  onClick: () => void;
}

/**
 * The icon is renamed with a capital because JSX takes a lower-case tag for an HTML element. The
 * button has no text, so `libelle` serves as its accessible name and its tooltip.
 */
function Outil({ icone: Signe, libelle, ...reste }: OutilProps) {
  return (
    <button type="button" aria-label={libelle} title={libelle} className={boutonIcone} {...reste}>
      <Signe />
    </button>
  );
}
