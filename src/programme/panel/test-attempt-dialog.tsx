/*
 * Shows a dialog in which a teacher enters mark, date and remark for one attempt, and saves them
 * through recordTestAttempt. The fields live in a draft, while the number of the attempt is
 * separate state, because it can move on while the form is open. Score, range check and verdict
 * are derived from the typed text at each render, so they can't disagree with it. A successful
 * save drops the draft, waits for the caller's list and then closes the dialog; a failed one
 * leaves it open with the reason.
 */
import { useState } from 'react';
import { newUuid } from '../../core/client/query';
import { jourParis } from '../../core/time/paris';
import { trueNow } from '../../core/time/true-time';
import { useTextesAppli } from '../../l10n/shell/langue-appli';
import { BoutonOccupe } from '../../ui/busy-button';
import { Dialogue } from '../../ui/dialog';
import { Champ, ChampTexte } from '../../ui/field';
import { Formulaire } from '../../ui/form';
import { Message } from '../../ui/message';
import { useBrouillon } from '../../ui/use-brouillon';
import { useEnvoi } from '../../ui/use-envoi';
import { NOTE_MIN_NIVEAU } from '../levels/attestation-parcours';
import { type LibraryBook, MAX_TENTATIVES, type ProgramType, TEST_TYPES } from '../library/library-catalogue';
import { recordTestAttempt } from '../library/library-service';

interface Props {
  book: LibraryBook;
  studentId: string;
  programType: ProgramType;
  levelCode: string;
  actorId?: string;
  /** Of the attempt that is being marked. */
  attemptNo: number;
  onClose: () => void;
  /** The promise is kept once the attempt is among those shown. */
  onSaved: () => Promise<void>;
}

/** A teacher marks an attempt at a level's test. Its words are French in every language. */
export function TestAttemptModal(props: Props) {
  const { book, studentId, programType, levelCode, actorId, attemptNo, onClose, onSaved } = props;
  // The key is built from the attemptNo that the form was opened with, not from numero, so the
  // draft keeps its place when the number moves on. The id is part of the draft too: pressing the
  // button again after a failure sends the same id with the same text.
  const [ecrit, ecrire, oublier] = useBrouillon(`tentative:${studentId}:${book.id}:${attemptNo}`, () => ({
    id: newUuid(),
    typed: '',
    takenAt: jourParis(new Date(trueNow())),
    teacherNote: '',
  }));
  const { id, typed, takenAt, teacherNote } = ecrit;
  /** The next one, once another device has marked that for which the form was opened. */
  const [numero, setNumero] = useState(attemptNo);
  // Set by the first try to save. Until then a mark out of range gets no error under its field;
  // afterwards the error comes and goes with the typing.
  const [essaye, setEssaye] = useState(false);
  const envoi = useEnvoi();
  const { changeEntreTemps } = useTextesAppli();

  const testType = book.testType ?? 'final_level';
  // The text is kept as typed, so that an empty field stays apart from a mark of zero: '' gives
  // null, '0' gives 0.
  const score = typed === '' ? null : Number(typed);
  // Written as a negated range so that NaN, which fails both comparisons, counts as out of range
  // as well. 20 is accepted, 20.5 is not.
  const horsBornes = score !== null && !(score >= 0 && score <= 20);
  // A mark equal to NOTE_MIN_NIVEAU passes. Without a mark there is no verdict, neither passed nor
  // failed.
  const passed = score === null ? null : score >= NOTE_MIN_NIVEAU;

  function enregistrer() {
    setEssaye(true);
    // Nothing is sent for a mark out of range. An empty mark isn't one: it goes out with score and
    // passed both null.
    if (horsBornes) return;
    const test = { studentId, bookId: book.id, programType, levelCode, testType, attemptNo: numero };
    return envoi.envoyer(() => recordTestAttempt({ ...test, id, takenAt, score, passed, teacherNote, actorId }), {
      reussi: async () => {
        oublier();
        await onSaved(); // until then the button for the next one would still mean this one
        onClose();
      },
      echec: (echec) =>
        'now' in echec ? (
          <>
            <p dir="auto">{changeEntreTemps}</p>
            <p>{`Tentative ${echec.now.attemptNo} : ${echec.now.score ?? '—'}/20`}</p>
          </>
        ) : (
          echec.error || 'Enregistrement impossible.'
        ),
      // If the form was opened for attempt 1 and another device has marked that one, numero
      // becomes 2: the title changes and the next press saves attempt 2, with what is already
      // typed.
      entreTemps: (autre) => setNumero(autre.attemptNo + 1),
    });
  }

  // The wrapper sets French and left-to-right for the dialog, whatever language the app is in, and
  // makes no box of its own. Only changeEntreTemps comes in the app's language, hence its own
  // direction.
  return (
    <div lang="fr" dir="ltr" className="contents">
      <Formulaire envoyer={enregistrer}>
        <Dialogue
          titre={`${TEST_TYPES[testType].icon} Tentative ${numero}/${MAX_TENTATIVES}`}
          sousTitre={<bdi>{book.title}</bdi>}
          fermer={onClose}
          envoi={envoi}
          annuler="Annuler"
          oublier={oublier}
          pied={<BoutonOccupe occupe={envoi.occupe} texte="Enregistrer la tentative" texteOccupe="…" />}
        >
          <div className="flex flex-col gap-4">
            <div className="grid grid-cols-2 gap-3">
              <Champ
                libelle="Note /20"
                type="number"
                inputMode="decimal"
                value={typed}
                onChange={(e) => ecrire({ typed: e.target.value })}
                erreur={essaye && horsBornes ? 'La note doit être comprise entre 0 et 20.' : null}
              />
              <Champ libelle="Date" type="date" value={takenAt} onChange={(e) => ecrire({ takenAt: e.target.value })} />
            </div>
            {passed !== null && !horsBornes && (
              <Message ton={passed ? 'emerald' : 'rose'}>
                {passed
                  ? `≥ ${NOTE_MIN_NIVEAU}/20 — test réussi.`
                  : `< ${NOTE_MIN_NIVEAU}/20 — test échoué. ${
                      numero >= MAX_TENTATIVES
                        ? 'Ce sera la dernière tentative.'
                        : 'Une seconde tentative restera possible.'
                    }`}
              </Message>
            )}
            <ChampTexte
              libelle="Observation du professeur (facultatif)"
              value={teacherNote}
              onChange={(e) => ecrire({ teacherNote: e.target.value })}
            />
          </div>
        </Dialogue>
      </Formulaire>
    </div>
  );
}
