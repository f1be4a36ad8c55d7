import { Camera, Images, type LucideIcon } from 'lucide-react';
import { useEffect } from 'react';
import { draftKey, readDraft } from '../../core/client/kept-drafts';
import { draftOf, forgetForm, isWaiting, type KeptForm, readKeptForms } from '../../core/files/kept-pages';
import { trueNow } from '../../core/time/true-time';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useDonnees } from '../../ui/use-donnees';
import { examenNomme } from '../exams/which-exam';
import type { NouveauTravail } from '../hand-in/hand-in-sheet';
import { pagesRendues } from '../records/answers';
import type { StudentHomework } from '../records/homework';
import { REPRENDRE } from './pages-texts';

export interface FormeEnAttente extends KeptForm {
  /** The exam that new work is for, as far as it was said. */
  examen: StudentHomework | null;
}

async function lireFormes(): Promise<FormeEnAttente[]> {
  const formes = await readKeptForms();
  return formes.map((forme) => {
    const { kind, examen = null } = readDraft<NouveauTravail>(draftKey(draftOf(forme.name))) ?? {};
    return { ...forme, examen: kind === 'examen' ? examenNomme(examen, []) : null };
  });
}

/**
 * The forms whose pages wait on this device, for whoever took them; where there are any, once it is known which pages stand
 * in a hand-in (`arrivees`). One that has arrived whole is forgotten: the app may have ended before the answer. `relire`
 * once a form was closed.
 */
export function usePagesEnAttente(arrivees: readonly string[] | null | undefined) {
  const { donnees: lues, recharger: relire } = useDonnees(lireFormes, []);
  const attendent = (forme: KeptForm) => isWaiting(forme, arrivees ?? []);
  const formes = lues && (arrivees || lues.length === 0) ? lues.filter(attendent) : null;
  const finies = (lues ?? []).flatMap((forme) => (attendent(forme) ? [] : forme.name)).join('\n');
  useEffect(() => finies.split('\n').forEach((nom) => nom && void forgetForm(nom)), [finies]);
  return { formes, relire };
}

/** The app may have ended when only some of its pages had been sent. */
const appartient = (travail: StudentHomework, { name, id, addresses }: KeptForm) =>
  [name, id].includes(travail.id) || addresses.some((page) => page && pagesRendues([travail]).includes(page));

/** The form whose pages are for a work: it is continued there. One for new work that names an exam can still name another. */
export const formeDe = (travail: StudentHomework, formes: readonly FormeEnAttente[] | null) =>
  formes?.find((forme) => appartient(travail, forme) || forme.examen?.id === travail.id);

/** Those for new work of a student, the newest first: each has a name of its own. An older app named its one after the student. */
export function formesNouvelles(
  formes: readonly FormeEnAttente[],
  studentId: string,
  travaux: readonly StudentHomework[],
) {
  const nouvelle = ({ name, student }: KeptForm) =>
    name === NOUVEAU + studentId || (name.startsWith(NOUVEAU) && student?.id === studentId);
  return formes.filter((forme) => nouvelle(forme) && !travaux.some((un) => appartient(un, forme))).toReversed();
}

const NOUVEAU = 'nouveau ';
export const nouvelleForme = () => NOUVEAU + trueNow();

interface MotProps {
  attendent: boolean;
  icone?: LucideIcon;
  children: string;
}

/** On a button that opens a form for pages: what it is for, or that some wait there. */
export function MotPages({ attendent, icone = Camera, children }: MotProps) {
  const langue = useLangueAppli();
  const Icone = attendent ? Images : icone;
  return (
    <>
      <Icone />
      {attendent ? REPRENDRE[langue] : children}
    </>
  );
}
