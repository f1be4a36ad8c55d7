/*
 * Lets a teacher send a student up to ten files with a title and instructions, as homework or as
 * an exam. The outer component keeps the files and the chosen kind, while the dialog keeps the
 * typed fields and their id in a draft. A send checks the fields, uploads the files and then
 * creates the record that refers to them. The list of recent sends serves twice: it is shown at
 * the foot of the dialog, and it tells whether the work in the draft has arrived already. The id
 * must therefore stay the same through repeated tries and change once a piece of work is done.
 */
import { Check, Paperclip, Send } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { mayBeDone, refusal } from '../../core/client/failure';
import { newUuid } from '../../core/client/query';
import { ACCEPT_FICHIER_PROFESSEUR, uploadHomeworkFiles } from '../../core/files/upload';
import { nomDe } from '../../core/people/full-name';
import { REALTIME_TABLES_STUDENTS } from '../../core/realtime/realtime-tables';
import { fetchTeacherStudents, type TeacherStudent } from '../../core/sessions/sessions-service';
import { direDe } from '../../l10n/direction';
import { textPicker } from '../../l10n/langue';
import { failureWords } from '../../l10n/shell/failure-words';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { Badge } from '../../ui/badge';
import { BoutonOccupe } from '../../ui/busy-button';
import { Segments } from '../../ui/choice';
import { BoutonFichiers, FichiersChoisis, useFichiers } from '../../ui/chosen-files';
import { boutonSecond, boutonTexte } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { Champ } from '../../ui/field';
import { Repliable } from '../../ui/folding';
import { Formulaire } from '../../ui/form';
import { Message } from '../../ui/message';
import { MotifFacultatif } from '../../ui/optional-reason';
import { useBrouillon } from '../../ui/use-brouillon';
import { useDonnees } from '../../ui/use-donnees';
import { useEnvoi } from '../../ui/use-envoi';
import type { HomeworkKind } from '../records/homework';
import { createBookHomework, fetchEnvoisProfesseur, type TeacherSend } from '../records/homework-service';
import { titreLisible } from '../records/titles';
import { SEND_FILES_TEXTS } from './send-files-texts';
import { ChoixEleve } from './student-choice';

/**
 * The limit handed to `useFichiers`; the button for adding files goes away at the tenth.
 */
const FICHIERS_MAX = 10;
/**
 * Also the reach of the arrival check in `distinguer`: a work that is no longer among the sends
 * fetched is not recognised.
 */
const RECENTS = 12;

interface Props {
  teacherId: string;
  /** Chosen each time that the dialog opens. */
  natureParDefaut?: HomeworkKind;
}

/** Gives a student files as homework or as an exam. What was filled in is still there when it is opened again. */
export function EnvoyerFichierEleve({ teacherId, natureParDefaut = 'devoir' }: Props) {
  const t = textPicker(SEND_FILES_TEXTS, useLangueAppli());
  // Null means closed. The dialog is unmounted then, so what has to outlive it can't be in its own
  // state: the files stay in this component, the text in the draft.
  const [nature, setNature] = useState<HomeworkKind | null>(null);
  const fichiers = useFichiers(FICHIERS_MAX);
  return (
    <>
      <button type="button" onClick={() => setNature(natureParDefaut)} className={boutonSecond}>
        <Send className="rtl:-scale-x-100" />
        {t.titre}
      </button>
      {nature && (
        <DialogueEnvoi
          teacherId={teacherId}
          nature={nature}
          setNature={setNature}
          fichiers={fichiers}
          fermer={() => setNature(null)}
        />
      )}
    </>
  );
}

/**
 * A function and not a constant, as each new form needs an id of its own.
 */
const vide = () => ({ id: newUuid(), eleve: '', titre: '', consignes: '' });
type Ecrit = ReturnType<typeof vide>;

/** The first thing that is missing, by its text and its field. */
function probleme({ eleve, titre }: Ecrit, nombre: number) {
  // The order is that of the form, and the first gap wins: with no student and no files, the
  // answer is 'sansEleve'. `as const` keeps the literal keys, by which `t[manque.texte]` is typed.
  if (!eleve) return { texte: 'sansEleve', champs: ['eleve'] } as const;
  if (!titre.trim()) return { texte: 'sansTitre', champs: ['titre'] } as const;
  return nombre === 0 ? ({ texte: 'sansFichier', champs: [] } as const) : null;
}

interface DialogueProps {
  teacherId: string;
  nature: HomeworkKind;
  setNature: (nature: HomeworkKind) => void;
  fichiers: ReturnType<typeof useFichiers<File>>;
  fermer: () => void;
}

function DialogueEnvoi({ teacherId, nature, setNature, fichiers, fermer }: DialogueProps) {
  const langue = useLangueAppli();
  const appli = useTextesAppli();
  const t = textPicker(SEND_FILES_TEXTS, langue);
  const eleves = useDonnees(() => fetchTeacherStudents(teacherId), [teacherId], REALTIME_TABLES_STUDENTS);
  // The id is part of the draft. A form that is opened again after an interrupted send still has
  // the id under which that work may have arrived. The chosen files and the kind aren't in it.
  const [ecrit, ecrire, oublier] = useBrouillon('envoi-eleve', vide);
  const envoi = useEnvoi();
  const [essaye, setEssaye] = useState(false);
  // Worked out anew at each render, but shown after a first try: the message moves on to the next
  // gap as the teacher fills in the form.
  const manque = essaye ? probleme(ecrit, fichiers.fichiers.length) : null;
  const recents = useDonnees(
    () => fetchEnvoisProfesseur(teacherId, RECENTS),
    [teacherId],
    ['book_homeworks', 'book_homework_submissions'],
  );

  /** Something was sent since the dialog opened. Before, what stands under the form's id is an earlier work. */
  const parti = useRef(false);
  // Decides what a draft is whose id turns up among the recent sends. With the same student and
  // title it is the work that arrived, so the form is emptied and success reported. Otherwise it
  // was changed since and becomes new work, with a new id and its text kept. Titles are compared
  // trimmed, as they were sent: 'Algebra ' in the form matches 'Algebra' in the list. As an effect
  // event it reads the latest draft without making typing run the check.
  const distinguer = useEffectEvent((envois: TeacherSend[] | null) => {
    const arrive = !parti.current && envois?.find(({ id }) => id === ecrit.id);
    if (!arrive) return;
    if (arrive.studentId !== ecrit.eleve || arrive.title !== ecrit.titre.trim()) return ecrire({ id: newUuid() });
    recommencer();
    envoi.dire('emerald', t.envoye);
  });
  useEffect(() => distinguer(recents.donnees), [recents.donnees]);

  // The new id counts most here: the next work must not go out under the one just used. `essaye`
  // goes back to false so that the empty form doesn't start with a complaint.
  function recommencer() {
    setEssaye(false);
    ecrire(vide());
    oublier();
    fichiers.vider();
  }

  function envoyer() {
    setEssaye(true);
    envoi.dire(null);
    if (probleme(ecrit, fichiers.fichiers.length)) return;
    // The draft's id is kept if the list has loaded, as `distinguer` has then had its look at it,
    // or if a creation was already tried from this dialog, so that the retry repeats the same id.
    // Otherwise an earlier work might stand under it unseen, and a new id is taken.
    const id = parti.current || recents.donnees ? ecrit.id : newUuid();
    // Written back to the draft, or the next try would find the old id there.
    ecrire({ id });
    // A subject is set when there is no doubt: a student with one subject gives that one. With
    // two, or if the student isn't in the list, the work gets null.
    const matieres = eleves.donnees?.find(({ id }) => id === ecrit.eleve)?.subjects ?? [];
    return envoi.envoyer(
      async () => {
        // The upload comes first because the record needs the resulting attachments. If it fails,
        // no record is created: an unclear outcome is passed on as it is, a definite one is
        // reworded to name the file.
        const envoyes = await uploadHomeworkFiles(fichiers.fichiers, { documentsProfesseur: true });
        if (!envoyes.success) {
          if (mayBeDone(envoyes)) return envoyes;
          return refusal(direDe(envoyes.name, failureWords(envoyes.error, appli), langue));
        }
        // Set before the request and not after its answer: the list may refresh in between and
        // show this very work, which `distinguer` would then take for an earlier one.
        parti.current = true;
        return createBookHomework({
          id,
          title: ecrit.titre.trim(),
          instructions: ecrit.consignes.trim(),
          createdBy: teacherId,
          teacherId,
          studentId: ecrit.eleve,
          subject: matieres.length === 1 ? matieres[0] : null,
          kind: nature,
          attachments: envoyes.files,
        });
      },
      {
        dit: t.envoye,
        reussi: recommencer,
        echec: t.impossible,
      },
    );
  }

  // The strings in `champs` must match the `name` of the title field below and of the search field
  // in `ChoixEleve`. Missing files have no such name, so the message alone tells of them.
  return (
    <Formulaire envoyer={envoyer} marques={manque?.champs}>
      <Dialogue
        titre={t.titre}
        fermer={fermer}
        envoi={envoi}
        message={manque && <Message ton="rose">{t[manque.texte]}</Message>}
        pied={
          <BoutonOccupe
            occupe={envoi.occupe}
            icone={<Send className="rtl:-scale-x-100" />}
            texte={t.envoyer}
            texteOccupe={t.envoyer}
          />
        }
      >
        <div className="flex flex-col gap-5">
          <Segments
            libelle={t.titre}
            libelleCache
            options={[
              { valeur: 'devoir', texte: t.devoir },
              { valeur: 'examen', texte: t.examen },
            ]}
            valeur={nature}
            changer={setNature}
          />
          <ChoixEleve etat={eleves} choisi={ecrit.eleve} choisir={(eleve) => ecrire({ eleve })} />
          <Champ
            name="titre"
            libelle={t.titreDuTravail}
            placeholder={t.exemple}
            maxLength={200}
            value={ecrit.titre}
            onChange={(e) => ecrire({ titre: e.target.value })}
          />
          <div>
            <MotifFacultatif
              libelle={t.consignes}
              value={ecrit.consignes}
              onChange={(e) => ecrire({ consignes: e.target.value })}
            />
          </div>
          <div className="flex flex-col gap-1.5">
            <h3 className="text-sm font-semibold">{t.fichiers}</h3>
            <FichiersChoisis {...fichiers} occupe={envoi.occupe} />
            {fichiers.fichiers.length < FICHIERS_MAX && (
              <BoutonFichiers
                texte={fichiers.fichiers.length > 0 ? t.ajouter : t.choisir}
                accept={ACCEPT_FICHIER_PROFESSEUR}
                ajouter={fichiers.ajouter}
                className={`${boutonTexte} -ms-2 self-start`}
              />
            )}
            <p className="text-sm text-muted">{t.formats}</p>
          </div>
          <Recents envois={recents.donnees ?? []} eleves={eleves.donnees ?? []} />
        </div>
      </Dialogue>
    </Formulaire>
  );
}

/** What the teacher has sent lately, and whether it was handed in. */
function Recents({ envois, eleves }: { envois: readonly TeacherSend[]; eleves: readonly TeacherStudent[] }) {
  const langue = useLangueAppli();
  const t = textPicker(SEND_FILES_TEXTS, langue);
  // Also the case while the list loads or can't be read, since the caller passes an empty array
  // for null.
  if (envois.length === 0) return null;
  // A student who isn't in the teacher's list gives undefined, and the row shows a dash. One
  // without a name is shown by email.
  const eleveDe = ({ studentId }: TeacherSend) => eleves.find(({ id }) => id === studentId);
  return (
    <div className="-mx-5 -mb-4 border-t border-line">
      <Repliable titre={t.recents} padded={false}>
        <ul className="divide-y divide-line px-5 pb-2">
          {envois.map((send) => {
            const eleve = eleveDe(send);
            return (
              <li key={send.id} className="flex flex-wrap items-center gap-x-3 gap-y-1 py-2.5 text-sm">
                <Badge color={send.kind === 'examen' ? 'purple' : 'blue'}>
                  {send.kind === 'examen' ? t.badgeExamen : t.badgeDevoir}
                </Badge>
                <span className="flex-1 basis-40">
                  <b>
                    <bdi>{titreLisible(send.title, langue)}</bdi>
                  </b>{' '}
                  · <bdi>{eleve ? nomDe(eleve) || eleve.email : '—'}</bdi>
                </span>
                {send.attachments.length > 0 && (
                  <span className="flex items-center gap-1 text-muted">
                    <Paperclip className="size-4" />
                    {send.attachments.length}
                  </span>
                )}
                {send.rendu && (
                  <span className="flex items-center gap-1 text-emerald-ink">
                    <Check className="size-4" />
                    {t.rendu}
                  </span>
                )}
              </li>
            );
          })}
        </ul>
      </Repliable>
    </div>
  );
}
