/*
 * Collects what the rest of the app has to tell the user and shows it in a dialog, one alert after
 * another. Two window events feed one queue in component state: ready-made alerts, and the outcome
 * of an offline sync, which alertesNonEnregistre turns into alerts. The queue only grows; a
 * counter of alerts already read points at the one on show, and closing the dialog moves it
 * forward.
 */
import { useEffect, useState } from 'react';
import { alertesEnAttente } from '../../core/alerts';
import type { OfflineSyncDetail } from '../../core/offline/replay';
import type { Langue } from '../../l10n/langue';
import { failureWords } from '../../l10n/shell/failure-words';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { boutonPrincipal, boutonTexte, carte } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { TexteChiffre } from '../../ui/isolated';
import { BoutonRecharger } from '../../ui/missing-part';
import { alertesNonEnregistre } from './unsaved';

/**
 * A string passes through failureWords before it is shown; a record is read with the current
 * language.
 */
interface Alerte {
  message: string | Record<Langue, string>;
  title?: string;
  /** What the user wrote, to be copied. */
  ecrits?: string[];
}

/** What services have to say to the user, one at a time. */
export function Alertes() {
  const t = useTextesAppli();
  const langue = useLangueAppli();
  const [file, setFile] = useState<Alerte[]>([]);
  // Also the index of the alert on show: with two alerts and one read, file[1] is open. At two,
  // file[2] is undefined and nothing shows until another alert is appended.
  const [lues, setLues] = useState(0);

  useEffect(() => {
    const entendre = (evenement: Event) => {
      evenement.preventDefault(); // the user is told
      // Only these two fields are copied, so an alert that comes by this event shows no ecrits.
      const { message, title } = (evenement as CustomEvent<Alerte>).detail;
      setFile((avant) => [...avant, { message, title }]);
    };
    window.addEventListener('nuvrel:alert-modal', entendre);
    const dites = alertesEnAttente<Alerte>();
    if (dites.length > 0) setFile((avant) => [...avant, ...dites]);
    return () => window.removeEventListener('nuvrel:alert-modal', entendre);
  }, []);

  useEffect(() => {
    const entendre = (evenement: Event) => {
      evenement.preventDefault(); // the user is told
      const { unsaved } = (evenement as CustomEvent<OfflineSyncDetail>).detail;
      // Adds up to two alerts, or none for an empty list. Their texts are fixed now, in the
      // language of this moment, which is why the effect subscribes again when the language
      // changes.
      setFile((avant) => [...avant, ...alertesNonEnregistre(unsaved, langue)]);
    };
    window.addEventListener('offline-sync', entendre);
    return () => window.removeEventListener('offline-sync', entendre);
  }, [langue]);

  const alerte = file[lues];
  if (!alerte) return null;
  const { message } = alerte;
  const fermer = () => setLues(lues + 1);
  return (
    <Dialogue
      key={lues}
      titre={alerte.title}
      fermer={fermer}
      question
      pied={
        message === 'incomplete' ? (
          <>
            <button type="button" onClick={fermer} className={boutonTexte}>
              {t.mdp.close}
            </button>
            <BoutonRecharger />
          </>
        ) : (
          <button type="button" onClick={fermer} className={`${boutonPrincipal} w-full`}>
            {t.mdp.close}
          </button>
        )
      }
    >
      <p dir="auto" className="whitespace-pre-line">
        <TexteChiffre>{typeof message === 'string' ? failureWords(message, t) : message[langue]}</TexteChiffre>
      </p>
      {alerte.ecrits?.map((ecrit, rang) => (
        <p key={rang} dir="auto" className={`${carte} mt-3 px-3.5 py-3 whitespace-pre-line select-all`}>
          {ecrit}
        </p>
      ))}
    </Dialogue>
  );
}
