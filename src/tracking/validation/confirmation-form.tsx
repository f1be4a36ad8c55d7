/*
 * Draws the dialog in which a teacher confirms a lesson, one step at a time. `useConfirmation`
 * holds the sending and its outcome, `useSaisie` what was entered, and `useEtapes` takes both to
 * give the current step, its checks and the problem to show, so the hooks have to run in that
 * order. Once `fait` is set the lesson is confirmed: the fields are locked, closing goes through
 * `onValidated`, and the main button serves just to repeat the follow-ups that failed.
 */
import { useEffect } from 'react';
import { isBrowserOffline } from '../../core/offline/offline-status';
import { nomDe } from '../../core/people/full-name';
import { formatDateHeure } from '../../l10n/dates';
import { textPicker } from '../../l10n/langue';
import { failureWords } from '../../l10n/shell/failure-words';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { BoutonOccupe } from '../../ui/busy-button';
import { Dialogue } from '../../ui/dialog';
import { Formulaire } from '../../ui/form';
import { LigneErreur } from '../../ui/list-state';
import { Message } from '../../ui/message';
import { NEXT_COURSE_EXAM_TEXTS } from '../exams/next-course-exam-texts';
import type { SuiteManquee } from './follow-ups';
import { LessonHeading } from './lesson-heading';
import { StatusStep } from './status-step';
import { StudentsStep } from './students-step';
import { prechargerEditeurs, TrackingStep } from './tracking-step';
import { useConfirmation, type ValidationProps } from './use-confirmation';
import { useEtapes, useSaisie } from './use-confirmation-form';
import { reouvertJusqua, suiviRempli } from './validation-rules';
import { COURSE_VALIDATION_TEXTS } from './validation-texts';

/** The lesson is confirmed, an exam or books are not there yet. */
function SuitesManquees({ manquees }: { manquees: readonly SuiteManquee[] }) {
  const langue = useLangueAppli();
  const appli = useTextesAppli();
  // A student whose exam and books both failed has two entries and is named twice, each time with
  // its own reason. The question mark keeps a name from standing before an empty reason.
  const echecs = manquees.map(({ eleve, error }) => `${nomDe(eleve)} : ${failureWords(error, appli) || '?'}`);
  return (
    <>
      <Message ton="emerald">{textPicker(COURSE_VALIDATION_TEXTS, langue).successWithTracking}</Message>
      <Message ton="rose">{textPicker(NEXT_COURSE_EXAM_TEXTS, langue).err + echecs.join(' · ')}</Message>
    </>
  );
}

/** A teacher says what became of a lesson, step by step. */
export function ConfirmationForm(props: ValidationProps & { ouverture: number }) {
  const { course, actorId, onClose, onValidated, ouverture } = props;
  const langue = useLangueAppli();
  const t = textPicker(COURSE_VALIDATION_TEXTS, langue);
  const appli = useTextesAppli();
  const confirmation = useConfirmation(props);
  const { envoi, fait } = confirmation;
  const saisie = useSaisie(course, fait !== null);
  const { lue, dit, suivi, ecrire } = saisie;
  const { etape, pas, aller, probleme, valider, contenu } = useEtapes(saisie, confirmation);
  // With the empty list it runs when the form mounts and not again as the steps change. React
  // takes what it returns for a cleanup, so it must return nothing or a function.
  useEffect(prechargerEditeurs, []);

  const lecon = lue.donnees;
  // Holds the main button back for a lesson that took place until its data is there. While that
  // loads the button looks busy; after an error it is just disabled, and `message` offers to load
  // again.
  const leconManque = dit.statut === 'done' && !lecon; // an absence can be confirmed all the same
  // Null means not confirmed yet. An empty `manquees` leaves nothing but closing, and a filled one
  // turns the main button into a retry that calls `confirmation.reprendre` instead of `valider`.
  const aReprendre = fait !== null && fait.manquees.length > 0;
  // One message at a time: failed follow-ups come first, then a problem of the step, then what the
  // sending says, and last a loading error. That last one stays hidden when an absence is chosen,
  // for which the lesson's data isn't needed.
  function message() {
    if (aReprendre) return <SuitesManquees manquees={fait.manquees} />;
    if (probleme) {
      return <Message ton="rose">{(probleme.texte ? t[probleme.texte] : '') + (probleme.detail ?? '')}</Message>;
    }
    if (envoi.message || !leconManque || !lue.erreur) return envoi.message;
    return <LigneErreur texte={isBrowserOffline() ? appli.pasDeReseau : undefined} recharger={lue.recharger} />;
  }

  // No way back after the confirmation: the earlier steps could no longer change what was sent.
  const avant = fait ? null : pas.retour;
  // `pas.titre` picks one of the two. A template with an empty Arabic name falls through to the
  // French one, which `??` would not do.
  const titres = {
    validation: course.status === 'scheduled' || course.status === 'reported' ? t.validation : t.modify,
    tracking: lecon?.modele?.name.ar || lecon?.modele?.name.fr || t.tracking,
  };
  const jusqua = reouvertJusqua(course, ouverture);
  // In the status step `valider` is reached through the form's submit, by Enter or by the button.
  // Given to `onClick` as well, it would run twice on one tap.
  return (
    <Formulaire
      envoyer={etape === 'statut' ? valider : () => {}} // elsewhere Enter belongs to the fields
      marques={probleme?.champs}
    >
      <Dialogue
        titre={titres[pas.titre]}
        sousTitre={<LessonHeading cours={course} />}
        fermer={fait ? onValidated : onClose}
        retour={avant ? () => aller(avant) : undefined}
        envoi={envoi}
        message={message()}
        annuler={fait ? t.close : t.cancel}
        oublier={saisie.oublier}
        pied={
          <BoutonOccupe
            key={etape} // the second tap of a double tap isn't for the next step's button
            type={etape === 'statut' ? 'submit' : 'button'}
            onClick={aReprendre ? confirmation.reprendre : etape === 'statut' ? undefined : valider}
            occupe={envoi.occupe || (leconManque && !lue.erreur)}
            disabled={(fait !== null && !aReprendre) || leconManque}
            texte={aReprendre ? appli.reessayer : t[pas.bouton]}
            texteOccupe="…"
          />
        }
      >
        <fieldset ref={contenu} disabled={fait !== null} className="flex min-w-0 scroll-mt-4 flex-col gap-5">
          {jusqua && <Message ton="emerald">{t.dayUnlockedInfo(formatDateHeure(jusqua, langue))}</Message>}
          {etape === 'statut' && (
            <StatusStep cours={course} dit={dit} changer={(nouveau) => ecrire({ dit: nouveau })} />
          )}
          {etape === 'suivi' && lecon && (
            <TrackingStep
              cours={course}
              lecon={lecon}
              actorId={actorId}
              suivi={suivi}
              changer={(ecrit) => ecrire({ ecrit })}
            />
          )}
          {etape === 'eleves' && (
            <StudentsStep
              membres={lecon?.membres ?? []}
              dits={saisie.eleves}
              changer={saisie.direDeLEleve}
              rempli={suiviRempli(suivi)}
              repris={saisie.inchange}
              remplir={() => aller('suivi')}
            />
          )}
        </fieldset>
      </Dialogue>
    </Formulaire>
  );
}
