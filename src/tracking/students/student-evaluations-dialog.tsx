import { Pencil, Plus, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { jourParis } from '../../core/time/paris';
import { formatMediumDate } from '../../l10n/dates';
import { textPicker } from '../../l10n/langue';
import { useLang } from '../../l10n/site/lang-provider';
import {
  deleteEvaluation,
  type Evaluation,
  fetchEvaluationsForStudentByTeacher,
} from '../../programme/evaluations/evaluations-service';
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
import { useIds } from '../../ui/use-brouillon';
import { useDonnees } from '../../ui/use-donnees';
import { useEnvoi } from '../../ui/use-envoi';
import { brouillonDe, brouillonNeuf, type BrouillonNote, probleme } from './evaluation-draft';
import { ChampsDeLaNote } from './evaluation-fields';
import { EVALUATIONS_TEXTS } from './evaluations-texts';
import { enregistrerNote } from './save-evaluation';

interface Props {
  studentId: string;
  studentName: string;
  teacherId: string;
  onClose: () => void;
}

interface NoteOuverte {
  id: string;
  modifiee: Evaluation | null;
  /** A try had no answer. */
  reessai: boolean;
}

const LU = 1_500;
const LU_LONG = 5_000;

/** The marks that a teacher has given a student, and the form for one more. */
export function StudentEvaluationsDialog({ studentId, studentName, teacherId, onClose }: Props) {
  const { lang } = useLang();
  const t = textPicker(EVALUATIONS_TEXTS, lang);
  const etat = useDonnees(
    () => fetchEvaluationsForStudentByTeacher(studentId, teacherId),
    [studentId, teacherId],
    ['student_evaluations'],
  );
  const [aujourdhui] = useState(() => jourParis(new Date()));
  const [ouverte, setOuverte] = useState<NoteOuverte | null>(null);
  const [note, setNote] = useState(() => brouillonNeuf(aujourdhui));
  const [essaye, setEssaye] = useState(false);
  const envoi = useEnvoi();
  const { occupe, dire } = envoi;
  const [idPour, oublierIds] = useIds(`note:${studentId}`);
  const manque = ouverte && essaye ? probleme(note, aujourdhui) : null;

  function ouvrir(modifiee: Evaluation | null) {
    setNote(modifiee ? brouillonDe(modifiee) : brouillonNeuf(aujourdhui));
    setOuverte({ id: idPour(modifiee?.id ?? ''), modifiee, reessai: false });
    setEssaye(false);
    dire(null);
  }
  function changer(change: Partial<BrouillonNote>) {
    setNote((avant) => ({ ...avant, ...change }));
    dire(null);
  }

  async function enregistrer() {
    if (!ouverte) return;
    setEssaye(true);
    dire(null);
    if (probleme(note, aujourdhui)) return;
    const { success } = await envoi.envoyer(() => enregistrerNote(note, { ...ouverte, studentId, teacherId }), {
      reussi: ({ sansPassage }) => {
        oublierIds();
        setOuverte(null);
        if (sansPassage) dire('emerald', t.noLevelUp, LU_LONG);
        else dire('emerald', ouverte.modifiee ? t.successUpdate : t.successCreate, LU);
        void etat.recharger();
      },
      echec: t.errGeneric,
    });
    if (!success) setOuverte({ ...ouverte, reessai: true });
  }

  async function supprimer({ id }: Evaluation) {
    if (!(await confirmer({ titre: t.delConfirm, bouton: t.del }))) return;
    await envoi.envoyer(() => deleteEvaluation(id), {
      reussi: () => {
        dire('emerald', t.successDelete, LU);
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
        fermer={onClose}
        envoi={envoi}
        message={manque ? <Message ton="rose">{t[manque.texte]}</Message> : envoi.message}
        pied={
          ouverte ? (
            <>
              <button type="button" disabled={occupe} onClick={() => setOuverte(null)} className={boutonTexte}>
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
            note={note}
            changer={changer}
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
                actions={!ouverte && !occupe}
                modifier={() => ouvrir(evaluation)}
                supprimer={() => supprimer(evaluation)}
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
  actions: boolean;
  modifier: () => void;
  supprimer: () => void;
}

function NoteDonnee({ evaluation, actions, modifier, supprimer }: NoteDonneeProps) {
  const { programId, programLabel, level, examPart, examDate, comment, writtenScore, oralScore } = evaluation;
  const { lang } = useLang();
  const t = textPicker(EVALUATIONS_TEXTS, lang);
  return (
    <li className="flex flex-col gap-2 py-3">
      <div className="flex flex-wrap items-start gap-2">
        <div className="flex-1 basis-24">
          <p className="font-semibold">
            <bdi>{localizeProgram(programId, programLabel, lang)}</bdi>
          </p>
          <Suite
            className="text-sm text-muted"
            parties={[
              level && <bdi>{localizeLevel(level, lang)}</bdi>,
              localizeExamPart(examPart, lang),
              formatMediumDate(examDate, lang),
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
          <button type="button" aria-label={t.edit} title={t.edit} onClick={modifier} className={boutonIcone}>
            <Pencil />
          </button>
          <button type="button" aria-label={t.del} title={t.del} onClick={supprimer} className={boutonIcone}>
            <Trash2 />
          </button>
        </div>
      )}
    </li>
  );
}

/** One mark out of 20, in its colour. */
function Marque({ nom, titre, note }: { nom: string; titre: string; note: number | null }) {
  if (note === null) return null;
  return (
    <p title={titre} className={`min-w-12 rounded-control border px-2 py-1 text-center ${scoreColor(note)}`}>
      <span className="block text-xs">{nom}</span>
      <b>{note}</b>
    </p>
  );
}
