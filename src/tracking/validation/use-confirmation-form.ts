import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import type { Course } from '../../core/lessons/course';
import { useBrouillon } from '../../ui/use-brouillon';
import { useDonnees } from '../../ui/use-donnees';
import { useExamensPrevus } from '../exams/planned-exams';
import type { TrackingData } from '../records/tracking-record';
import { suitesDuSuivi } from './follow-ups';
import { lireLecon } from './lesson-to-confirm';
import type { useConfirmation } from './use-confirmation';
import {
  type DitDeLEleve,
  type DitDuCours,
  type Etape,
  etapes,
  noteDuCours,
  problemeDuGroupe,
  problemeDuStatut,
  problemeDuSuivi,
  suivisDuCours,
} from './validation-rules';

const TABLES = ['daily_tracking', 'course_student_absences', 'session_students'] as const;

interface Brouillon {
  dit: DitDuCours;
  /** The tracking and the students' part, once something is written: it stands over what was read. */
  ecrit: TrackingData | null;
  dits: Record<string, DitDeLEleve>;
}

/** What is known of a lesson, and what its teacher writes over it: kept until the lesson is confirmed. */
export function useSaisie(course: Course, confirme: boolean) {
  const lue = useDonnees(() => lireLecon(course), [course.id], TABLES);
  const lecon = lue.donnees;
  /** As when the dialog opened: the first record that is stored makes it an own one. */
  const [repris, setRepris] = useState<boolean | null>(null);
  if (lecon && repris === null) setRepris(lecon.repris);
  const [{ dit, ecrit, dits }, ecrire, oublier] = useBrouillon<Brouillon>(`confirmation:${course.id}`, () => ({
    dit: {
      statut: course.status === 'scheduled' ? 'done' : course.status,
      retard: null,
      minutes: 0,
      attendu: false,
      note: '',
    },
    ecrit: null,
    dits: {},
  }));
  // To have waited counts an absence for good: it is said anew at each opening.
  const ouvrir = useEffectEvent(() => dit.attendu && ecrire({ dit: { ...dit, attendu: false } }));
  useEffect(() => void ouvrir(), []);
  const [, , oublierExamens] = useExamensPrevus(course.id);
  useEffect(() => {
    if (!confirme) return;
    oublier();
    oublierExamens();
  }, [confirme, oublier, oublierExamens]);

  return {
    lue,
    dit,
    suivi: ecrit ?? lecon?.suivi ?? {},
    /** The tracking is still the last lesson's plan. */
    inchange: !ecrit && repris === true,
    eleves: { ...lecon?.eleves, ...dits },
    ecrire,
    direDeLEleve: (id: string, dite: DitDeLEleve) => ecrire({ dits: { ...dits, [id]: dite } }),
    oublier,
  };
}

/** The steps of a confirmation, up to the one that sends it. */
export function useEtapes(
  { lue, dit, suivi, inchange, eleves }: ReturnType<typeof useSaisie>,
  { envoi, confirmer }: ReturnType<typeof useConfirmation>,
) {
  const lecon = lue.donnees;
  const membres = lecon?.membres ?? [];
  const [etape, setEtape] = useState<Etape>('statut');
  const [essaye, setEssaye] = useState(false);
  const tenu = dit.statut === 'done';
  const groupe = membres.length > 1;
  const presents = membres.filter(({ id }) => !groupe || eleves[id]?.presence === 'present');
  const pas = etapes({ tenu, groupe })[etape];

  const contenu = useRef<HTMLFieldSetElement>(null);
  useLayoutEffect(() => {
    contenu.current?.scrollIntoView();
  }, [etape]);

  const manque =
    etape === 'statut'
      ? problemeDuStatut(dit)
      : lecon && (etape === 'suivi' ? problemeDuSuivi(lecon, suivi) : problemeDuGroupe(lecon, suivi, presents.length));

  function aller(suite: Etape) {
    setEssaye(false);
    envoi.dire(null);
    setEtape(suite);
  }

  function valider() {
    setEssaye(true);
    envoi.dire(null);
    if (manque) return contenu.current?.querySelector<HTMLElement>('[aria-invalid=true]')?.focus();
    if (pas.suite) return aller(pas.suite);
    const note = noteDuCours(dit, groupe && tenu ? membres.length - presents.length : undefined);
    const suivis = tenu ? suivisDuCours(dit, suivi, membres, eleves, { repris: inchange, nommer: lecon?.nommer }) : [];
    const suites = tenu && !lecon?.pourCollegue ? suitesDuSuivi(suivi, presents) : [];
    void confirmer({ statut: dit.statut, note, templateId: lecon?.modele?.id ?? null, suivis, suites });
  }

  return {
    etape,
    pas,
    aller,
    /** What the teacher has left out, once the step was to be over. */
    probleme: essaye ? manque : null,
    valider,
    contenu,
  };
}
