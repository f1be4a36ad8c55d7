import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { isBrowserOffline } from '../../core/offline/offline-status';
import { nomDe } from '../../core/people/full-name';
import { formatDateHeure } from '../../l10n/dates';
import { textPicker } from '../../l10n/langue';
import { failureWords } from '../../l10n/shell/failure-words';
import { useTextesAppli } from '../../l10n/shell/langue-appli';
import { useLang } from '../../l10n/site/lang-provider';
import { BoutonOccupe } from '../../ui/busy-button';
import { Dialogue } from '../../ui/dialog';
import { Formulaire } from '../../ui/form';
import { LigneErreur } from '../../ui/list-state';
import { Message } from '../../ui/message';
import { useBrouillon } from '../../ui/use-brouillon';
import { useDonnees } from '../../ui/use-donnees';
import { NEXT_COURSE_EXAM_TEXTS } from '../exams/next-course-exam-texts';
import { useExamensPrevus } from '../exams/planned-exams';
import type { TrackingData } from '../records/tracking-record';
import { suitesDuSuivi } from './follow-ups';
import { LessonHeading } from './lesson-heading';
import { lireLecon } from './lesson-to-confirm';
import { StatusStep } from './status-step';
import { StudentsStep } from './students-step';
import { prechargerEditeurs, TrackingStep } from './tracking-step';
import { type Refus, useConfirmation, type ValidationProps } from './use-confirmation';
import {
  type DitDeLEleve,
  type DitDuCours,
  type Etape,
  etapes,
  noteDuCours,
  problemeDuGroupe,
  problemeDuStatut,
  problemeDuSuivi,
  reouvertJusqua,
  suiviRempli,
  suivisDuCours,
} from './validation-rules';
import { COURSE_VALIDATION_TEXTS } from './validation-texts';

const TABLES = ['daily_tracking', 'course_student_absences', 'session_students'] as const;

interface Brouillon {
  dit: DitDuCours;
  /** The tracking and the students' part, once something is written: it stands over what was read. */
  ecrit: TrackingData | null;
  dits: Record<string, DitDeLEleve>;
}

/** The steps of a confirmation. What is typed stays until it is stored, whatever goes wrong. */
export function ConfirmationForm(props: ValidationProps & { ouverture: number }) {
  const { course, actorId, onClose, onValidated, ouverture } = props;
  const { lang } = useLang();
  const t = textPicker(COURSE_VALIDATION_TEXTS, lang);
  const appli = useTextesAppli();

  const lue = useDonnees(() => lireLecon(course), [course.id], TABLES);
  const lecon = lue.donnees;
  /** As when the dialog opened: the first record that is stored makes it an own one. */
  const [repris, setRepris] = useState<boolean | null>(null);
  if (lecon && repris === null) setRepris(lecon.repris);
  const [etape, setEtape] = useState<Etape>('statut');
  const [{ dit, ecrit, dits }, ecrire, oublierBrouillon] = useBrouillon<Brouillon>(`confirmation:${course.id}`, () => ({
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
  const [essaye, setEssaye] = useState(false);
  const tenu = dit.statut === 'done';
  const { envoi, fait, confirmer, reprendre } = useConfirmation(props, {
    dit: tenu ? t.successWithTracking : t.successCourse,
    echec: texteDuRefus,
  });
  const membres = lecon?.membres ?? [];
  const groupe = membres.length > 1;
  const pas = etapes({ tenu, groupe })[etape];
  const suivi = ecrit ?? lecon?.suivi ?? {};
  const inchange = !ecrit && repris === true;
  const eleves = { ...lecon?.eleves, ...dits };
  const presents = membres.filter(({ id }) => !groupe || eleves[id]?.presence === 'present');

  useEffect(prechargerEditeurs, []);
  // To have waited counts an absence for good: it is said anew at each opening.
  const ouvrir = useEffectEvent(() => dit.attendu && ecrire({ dit: { ...dit, attendu: false } }));
  useEffect(() => void ouvrir(), []);
  const [, , oublierExamens] = useExamensPrevus(course.id);
  useEffect(() => {
    if (!fait) return;
    oublierBrouillon();
    oublierExamens();
  }, [fait, oublierBrouillon, oublierExamens]);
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

  function texteDuRefus({ code, error, quoi, eleve }: Refus): string {
    if (code === 'confirmation_locked') return t.dayLockedDesc;
    const texte = error || (quoi === 'suivi' ? t.errSaveTracking : t.errSaveStatus);
    return eleve ? `${quoi === 'suivi' ? t.trackingFor : t.statusFor}${eleve.firstName}${t.sep}${texte}` : texte;
  }

  function message() {
    if (fait && fait.manquees.length > 0) {
      const echecs = fait.manquees.map(({ eleve, error }) => `${nomDe(eleve)} : ${failureWords(error, appli) || '?'}`);
      return (
        <>
          <Message ton="emerald">{tenu ? t.successWithTracking : t.successCourse}</Message>
          <Message ton="rose">{textPicker(NEXT_COURSE_EXAM_TEXTS, lang).err + echecs.join(' · ')}</Message>
        </>
      );
    }
    if (essaye && manque) {
      return <Message ton="rose">{(manque.texte ? t[manque.texte] : '') + (manque.detail ?? '')}</Message>;
    }
    if (envoi.message) return envoi.message;
    // An absence can be confirmed all the same.
    if (!tenu || lecon || !lue.erreur) return null;
    return <LigneErreur texte={isBrowserOffline() ? appli.pasDeReseau : undefined} recharger={lue.recharger} />;
  }

  /** The lesson is confirmed, an exam or books are not there yet. */
  const aReprendre = fait !== null && fait.manquees.length > 0;
  const avant = fait ? null : pas.retour;
  const retour = avant ? () => aller(avant) : undefined;
  const fermer = fait ? onValidated : onClose;
  const titres = {
    validation: ['scheduled', 'reported'].includes(course.status) ? t.validation : t.modify,
    tracking: lecon?.modele?.name.ar || lecon?.modele?.name.fr || t.tracking,
  };
  const jusqua = reouvertJusqua(course, ouverture);
  return (
    <Formulaire
      envoyer={etape === 'statut' ? valider : () => {}} // elsewhere Enter belongs to the fields
      marques={essaye ? manque?.champs : []}
    >
      <Dialogue
        titre={titres[pas.titre]}
        sousTitre={<LessonHeading cours={course} />}
        fermer={fermer}
        retour={retour}
        envoi={envoi}
        message={message()}
        annuler={fait ? t.close : t.cancel}
        oublier={oublierBrouillon}
        pied={
          <BoutonOccupe
            key={etape} // the second tap of a double tap isn't for the next step's button
            type={etape === 'statut' ? 'submit' : 'button'}
            onClick={aReprendre ? reprendre : etape === 'statut' ? undefined : valider}
            occupe={envoi.occupe || (tenu && !lecon && !lue.erreur)}
            disabled={(fait !== null && !aReprendre) || (tenu && !lecon)}
            texte={aReprendre ? appli.reessayer : t[pas.bouton]}
            texteOccupe="…"
          />
        }
      >
        <fieldset ref={contenu} disabled={fait !== null} className="flex min-w-0 scroll-mt-4 flex-col gap-5">
          {jusqua && <Message ton="emerald">{t.dayUnlockedInfo(formatDateHeure(jusqua, lang))}</Message>}
          {etape === 'statut' && (
            <StatusStep cours={course} dit={dit} changer={(nouveau) => ecrire({ dit: nouveau })} />
          )}
          {etape === 'suivi' && lecon && (
            <TrackingStep
              cours={course}
              lecon={lecon}
              actorId={actorId}
              suivi={suivi}
              changer={(suite) => ecrire({ ecrit: suite })}
            />
          )}
          {etape === 'eleves' && (
            <StudentsStep
              membres={membres}
              dits={eleves}
              changer={(id, dite) => ecrire({ dits: { ...dits, [id]: dite } })}
              rempli={suiviRempli(suivi)}
              repris={inchange}
              remplir={() => aller('suivi')}
            />
          )}
        </fieldset>
      </Dialogue>
    </Formulaire>
  );
}
