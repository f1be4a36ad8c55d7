/*
 * Lists the marks that one teacher has given one student, and holds the form to add, change or
 * delete one. The open form is a `NoteOuverte` kept as a draft per student: its id, what is typed,
 * the mark it started from and the tries already sent. Opening fills it, each edit merges into it,
 * and saving hands it to `enregistrerNote`, whose result either reloads the list and closes the
 * form or leaves it open for another try. While a form is open the list shows no buttons, since
 * opening another mark would replace the draft.
 */
import { Pencil, Plus, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { newUuid } from '../../core/client/query';
import { sameValue } from '../../core/offline/merge';
import { mergedSince } from '../../core/offline/since-filled-in';
import { jourParis } from '../../core/time/paris';
import { trueNow } from '../../core/time/true-time';
import { formatMediumDate } from '../../l10n/dates';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import {
  deleteEvaluation,
  type Evaluation,
  fetchEvaluationsForStudentByTeacher,
} from '../../programme/grades/evaluations-service';
import { scoreColor } from '../../programme/levels/grade-scale';
import { localizeExamPart, localizeLevel, localizeProgram } from '../../programme/levels/study-programs';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonIcone, boutonPrincipal, boutonTexte } from '../../ui/classes';
import { confirmer } from '../../ui/confirm';
import { Dialogue } from '../../ui/dialog';
import { Formulaire } from '../../ui/form';
import { EtatListe } from '../../ui/list-state';
import { Message } from '../../ui/message';
import { Suite } from '../../ui/sequence';
import { useBrouillon } from '../../ui/use-brouillon';
import { useDonnees } from '../../ui/use-donnees';
import { useEnvoi } from '../../ui/use-envoi';
import { useOuvrirUneFois } from '../../ui/use-focus-target';
import { brouillonDe, type BrouillonNote, brouillonNeuf, probleme } from './evaluation-draft';
import { ChampsDeLaNote } from './evaluation-fields';
import { EVALUATIONS_TEXTS } from './evaluations-texts';
import { enregistrerNote, type NoteOuverte } from './save-evaluation';

interface Props {
  studentId: string;
  studentName: string;
  teacherId: string;
  /** The mark that is changed at once. */
  noteVisee?: string;
  onClose: () => void;
}

const LU = 1_500;
/**
 * For the longer text that the mark closes a level other than the student's present one.
 */
const LU_LONG = 5_000;

/** The marks that a teacher has given a student, and the form for one more. */
export function StudentEvaluationsDialog({ studentId, studentName, teacherId, noteVisee, onClose }: Props) {
  const t = textPicker(EVALUATIONS_TEXTS, useLangueAppli());
  const appli = useTextesAppli();
  // Serves three ends: the list, the search for `noteVisee`, and the reload after a mark is saved
  // or deleted.
  const etat = useDonnees(
    () => fetchEvaluationsForStudentByTeacher(studentId, teacherId),
    [studentId, teacherId],
    ['student_evaluations'],
  );
  // Fixed when the dialog opens, so the date of a new draft, the limit of the input and the check
  // agree even if midnight passes meanwhile.
  const [aujourdhui] = useState(() => jourParis(new Date(trueNow())));
  // The key holds the student's id, so one student's draft doesn't turn up for another. Id and
  // tries are kept along with the text, which lets a later save recognise a mark that had arrived
  // unnoticed.
  const [{ ouverte: gardee }, garder, oublier] = useBrouillon<{ ouverte: NoteOuverte | null }>(
    `note:${studentId}`,
    () => ({ ouverte: null }),
  );
  // The form before anything is typed. Opening, completing an old draft, noticing that nothing was
  // typed and merging all start from it, so they must agree on it.
  const depart = (modifiee: Evaluation | null) => (modifiee ? brouillonDe(modifiee) : brouillonNeuf(aujourdhui));
  // An earlier version of the app may have kept it, whose form had less.
  const complete = (note: BrouillonNote) => ({ ...depart(gardee?.modifiee ?? null), ...note });
  // The tries are completed as well as the note: `champsDe` trims level, marks and comment and
  // would throw on a missing one, and the tries are compared with the stored mark field by field.
  const ouverte = gardee && { ...gardee, note: complete(gardee.note), essais: gardee.essais.map(complete) };
  // Problems are shown only after a first attempt to save. From then on they are worked out at
  // each render, so the message goes as soon as its field is right.
  const [essaye, setEssaye] = useState(false);
  const envoi = useEnvoi();
  const { occupe, dire } = envoi;
  const manque = ouverte && essaye ? probleme(ouverte.note, aujourdhui) : null;

  function ouvrir(modifiee: Evaluation | null) {
    // A change keeps the id of its mark, while a new mark gets one here, before the first try, so
    // that all its tries aim at the same row. The list of tries starts empty.
    garder({ ouverte: { id: modifiee?.id ?? newUuid(), note: depart(modifiee), modifiee, essais: [] } });
    setEssaye(false);
    dire(null);
  }
  // Undefined until the list is loaded, and also when the mark is not in it.
  const visee = etat.donnees?.find(({ id }) => id === noteVisee);
  useOuvrirUneFois(visee?.id, () => {
    if (!ouverte) ouvrir(visee!); // else another one is being typed
  });
  // Works on the draft as it is now, not as it was at the last render: adding a try and later
  // replacing the note don't undo each other. With no form open null stays null, so a late call
  // can't bring one back.
  const ecrire = (change: Partial<NoteOuverte>) =>
    garder(({ ouverte: avant }) => ({ ouverte: avant && { ...avant, ...change } }));
  function abandonner() {
    garder({ ouverte: null });
    oublier();
  }
  function fermer() {
    // An untouched form would otherwise come back next time. As soon as one field differs from the
    // start, such as a written mark of 14, the draft stays.
    if (ouverte && sameValue(ouverte.note, depart(ouverte.modifiee))) oublier(); // nothing was typed
    onClose();
  }

  async function enregistrer() {
    if (!ouverte) return;
    // Set before the check, so that a problem found just below is shown and its fields are marked.
    setEssaye(true);
    dire(null);
    const { note, modifiee, essais } = ouverte;
    if (probleme(note, aujourdhui)) return;
    // Noted before sending, because the answer may be lost though the mark arrives. The `ouverte`
    // sent below is still the one of this render, without this try: a first save of a new mark
    // therefore goes out with no tries and skips the lookup.
    ecrire({ essais: [...essais, note] });
    await envoi.envoyer(() => enregistrerNote(ouverte, { studentId, teacherId }), {
      reussi: async ({ sansPassage }) => {
        // Awaited first; in the other order the form would vanish while the list still lacked the
        // mark.
        await etat.recharger(); // the list has it when the form goes
        abandonner();
        // The mark is saved in either case; this text replaces the usual one to say that the
        // student does not move on.
        if (sansPassage) dire('emerald', t.noLevelUp, LU_LONG);
        else dire('emerald', modifiee ? t.successUpdate : t.successCreate, LU);
      },
      // A failure with `now` means that another device has changed the same field. Its mark is
      // shown in the message, without buttons, so the teacher can compare it with what was typed.
      echec: (echec) =>
        'now' in echec ? (
          <>
            {appli.changeEntreTemps}
            <ul>
              <NoteDonnee evaluation={echec.now} />
            </ul>
          </>
        ) : (
          echec.error || t.errGeneric
        ),
      // Merges what was typed with the mark as it now stands, counted from the mark the form
      // started from. `modifiee` moves on to the newer mark, so the next save is compared with
      // that one and doesn't clash over the same change again.
      entreTemps: (maintenant) => {
        const { merged } = mergedSince(depart(modifiee), note, brouillonDe(maintenant));
        ecrire({ note: merged, modifiee: maintenant });
      },
    });
  }

  async function supprimer({ id }: Evaluation) {
    // Without a yes nothing is sent and the list stays as it is.
    if (!(await confirmer({ titre: t.delConfirm, bouton: t.del }))) return;
    await envoi.envoyer(() => deleteEvaluation(id), {
      reussi: () => {
        dire('emerald', t.successDelete, LU);
        // Returned so that the sending can wait for the reload too.
        return etat.recharger();
      },
      echec: t.errGeneric,
    });
  }

  return (
    <Formulaire envoyer={enregistrer} marques={manque?.champs}>
      <Dialogue
        titre={t.title}
        sousTitre={<bdi>{studentName}</bdi>}
        fermer={fermer}
        envoi={envoi}
        message={manque ? <Message ton="rose">{t[manque.texte]}</Message> : envoi.message}
        pied={
          ouverte ? (
            <>
              <button type="button" disabled={occupe} onClick={abandonner} className={boutonTexte}>
                {t.cancel}
              </button>
              <BoutonOccupe occupe={occupe} texte={t.save} texteOccupe={t.saving} />
            </>
          ) : (
            <button type="button" disabled={occupe} onClick={() => ouvrir(null)} className={boutonPrincipal}>
              <Plus />
              {t.newGrade}
            </button>
          )
        }
      >
        {ouverte && (
          <ChampsDeLaNote
            key={ouverte.id}
            note={ouverte.note}
            changer={(change) => {
              // The change is spread last, so it replaces just the fields it names.
              ecrire({ note: { ...ouverte.note, ...change } });
              // Whatever the last save or deletion had to say is out of date once something is
              // typed.
              dire(null);
            }}
            modifiee={ouverte.modifiee}
            aujourdhui={aujourdhui}
          />
        )}
        <h3 className={`font-semibold ${ouverte ? 'mt-6' : ''}`}>{t.history}</h3>
        <EtatListe etat={etat} vide={etat.donnees?.length === 0 && <p className="py-4 text-muted">{t.noGrades}</p>}>
          <ul className="divide-y divide-line">
            {etat.donnees?.map((evaluation) => (
              <NoteDonnee
                key={evaluation.id}
                evaluation={evaluation}
                // Another mark would take the place of what is being typed.
                actions={
                  !ouverte && !occupe
                    ? { modifier: () => ouvrir(evaluation), supprimer: () => supprimer(evaluation) }
                    : undefined
                }
              />
            ))}
          </ul>
        </EtatListe>
      </Dialogue>
    </Formulaire>
  );
}

interface NoteDonneeProps {
  evaluation: Evaluation;
  /**
   * Left out while a form is open or something is being sent, and for the mark shown in a clash;
   * the row then has no buttons.
   */
  actions?: { modifier: () => void; supprimer: () => void };
}

function NoteDonnee({ evaluation, actions }: NoteDonneeProps) {
  const { programId, programLabel, level, examPart, examDate, comment, writtenScore, oralScore } = evaluation;
  const langue = useLangueAppli();
  const t = textPicker(EVALUATIONS_TEXTS, langue);
  return (
    <li className="flex flex-col gap-2 py-3">
      <div className="flex flex-wrap items-start gap-2">
        <div className="flex-1 basis-24">
          <p className="font-semibold">
            <bdi>{localizeProgram(programId, programLabel, langue)}</bdi>
          </p>
          <Suite
            className="text-sm text-muted"
            parties={[
              level && <bdi>{localizeLevel(level, langue)}</bdi>,
              localizeExamPart(examPart, langue),
              formatMediumDate(examDate, langue),
            ]}
          />
        </div>
        <Marque nom={t.writtenShort} titre={t.written} note={writtenScore} />
        <Marque nom={t.oralShort} titre={t.oral} note={oralScore} />
      </div>
      {comment && (
        <p dir="auto" className="line-clamp-2 text-sm text-muted">
          « {comment} »
        </p>
      )}
      {actions && (
        <div className="-mx-2 -mb-2 flex justify-end">
          <button type="button" aria-label={t.edit} title={t.edit} onClick={actions.modifier} className={boutonIcone}>
            <Pencil />
          </button>
          <button type="button" aria-label={t.del} title={t.del} onClick={actions.supprimer} className={boutonIcone}>
            <Trash2 />
          </button>
        </div>
      )}
    </li>
  );
}

/** One mark out of 20, in its colour. */
function Marque({ nom, titre, note }: { nom: string; titre: string; note: number | null }) {
  // An exam that was not taken or not marked has no box, while a mark of 0 is shown.
  if (note === null) return null;
  return (
    <p title={titre} className={`min-w-12 rounded-control border px-2 py-1 text-center ${scoreColor(note)}`}>
      <span className="block text-xs">{nom}</span>
      <b>{note}</b>
    </p>
  );
}
