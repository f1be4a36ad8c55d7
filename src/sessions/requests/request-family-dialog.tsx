/*
 * Lists one family's requests in a dialog with a tab for each filter, and lets the student take
 * back those that allow it. The requests come in as props; the dialog itself holds just the open
 * filter and copies of what was taken back since that filter was opened. A cancellation starts at
 * a card's button, goes to the service and comes back up to the dialog, which stores a copy and
 * asks the page to reload. That copy keeps the card in view although the reloaded request may no
 * longer fit the filter.
 */
import { useState, type ComponentProps } from 'react';
import { formatShortDate, formatShortDateTime } from '../../l10n/dates';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { Badge } from '../../ui/badge';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonSecondPetit } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { TexteChiffre } from '../../ui/isolated';
import { Suite } from '../../ui/sequence';
import { Onglets } from '../../ui/tabs';
import { useEnvoi } from '../../ui/use-envoi';
import type { RequestFamily, RequestStatus } from './request-families';
import { REQUESTS_PAGE_TEXTS } from './requests-page-texts';
import { cancelStudentRequest, type StudentRequest } from './student-requests';

/**
 * There is no tab for cancelled requests: once the copies are dropped, they are found under "all"
 * only.
 */
const FILTRES = ['all', 'pending', 'approved', 'rejected'] as const;
type Filtre = (typeof FILTRES)[number];

interface Props {
  famille: RequestFamily;
  demandes: readonly StudentRequest[];
  recharger: () => void;
  fermer: () => void;
}

/** The requests of one family, by state. */
export function RequestFamilyDialog({ famille, demandes, recharger, fermer }: Props) {
  const langue = useLangueAppli();
  const t = REQUESTS_PAGE_TEXTS[langue];
  const [filtre, setFiltre] = useState<Filtre>('all');
  /** Just taken back: they stay in view, with the answer, until another filter is opened. */
  const [retirees, setRetirees] = useState<readonly StudentRequest[]>([]);

  // Works on the props and not on the copies, so the numbers in the tabs change when the reload
  // arrives, not when a request is taken back.
  const dans = (voulu: Filtre) => demandes.filter(({ status }) => voulu === 'all' || status === voulu);
  const gardees = new Set(retirees.map(({ id }) => id));
  // Originals of the copied requests are left out first, or a request would appear twice under the
  // same React key. The spread makes a new array, so sorting leaves the props untouched. A missing
  // date counts as an empty text and ends up last.
  const vues = [...dans(filtre).filter(({ id }) => !gardees.has(id)), ...retirees].sort((a, b) =>
    (b.createdAt ?? '').localeCompare(a.createdAt ?? ''),
  );
  return (
    <Dialogue titre={famille.label[langue]} sousTitre={famille.hint[langue]} fermer={fermer}>
      <div className="-mx-5 -mt-4">
        <Onglets
          libelle={famille.label[langue]}
          ouvert={filtre}
          ouvrir={(voulu) => {
            setFiltre(voulu);
            // Without this, a request just taken back would also show under the tab opened next,
            // whatever that tab filters for.
            setRetirees([]);
          }}
          onglets={FILTRES.map((cle) => ({
            cle,
            texte: (
              <span className="text-sm">
                {t.filters[cle]} ({dans(cle).length})
              </span>
            ),
          }))}
        >
          {vues.length === 0 && <p className="px-5 py-6 text-muted">{t.noneInView}</p>}
          <ul className="divide-y divide-line">
            {vues.map((demande) => (
              <RequestEntryCard
                key={demande.id}
                demande={demande}
                retiree={() => {
                  // The card still holds the request as it was before the cancellation, so the new
                  // state is written by hand; badge and button then change without waiting for the
                  // reload. The updater form keeps earlier copies when several requests are taken
                  // back in a row.
                  setRetirees((avant) => [...avant, { ...demande, status: 'cancelled', cancellable: false }]);
                  recharger();
                }}
              />
            ))}
          </ul>
        </Onglets>
      </div>
    </Dialogue>
  );
}

/**
 * Typed over every `RequestStatus`, so a state added there does not compile until it has a colour
 * here.
 */
const COULEURS: Record<RequestStatus, ComponentProps<typeof Badge>['color']> = {
  pending: 'warning',
  approved: 'success',
  rejected: 'danger',
  cancelled: 'neutral',
};

/** One request with the office's answer; while it waits, it can be taken back. */
function RequestEntryCard({ demande, retiree }: { demande: StudentRequest; retiree: () => void }) {
  const langue = useLangueAppli();
  const t = REQUESTS_PAGE_TEXTS[langue];
  const { mdp } = useTextesAppli();
  const matiere = useSubjectLabel();
  // Each card has its own busy flag and message. They last only while the card stays mounted,
  // which the dialog's copies and the stable key see to.
  const { occupe, message, envoyer } = useEnvoi();
  const { title, status, sessionRef, subject, createdAt, decidedAt, detail, reason, officeNote } = demande;

  const annuler = () =>
    envoyer(() => cancelStudentRequest(demande), { dit: t.cancelled, reussi: retiree, echec: t.cancelError });

  return (
    <li className="flex flex-col gap-2.5 px-5 py-4">
      <div>
        <div className="flex items-start justify-between gap-3">
          <h3 className="font-semibold">{title}</h3>
          <Badge color={COULEURS[status]}>{t.states[status]}</Badge>
        </div>
        <p className="text-sm text-muted">
          <bdi>{sessionRef}</bdi>
          {sessionRef && subject && ' — '}
          {matiere(subject)}
        </p>
        <Suite
          className="text-sm text-muted"
          parties={[
            `${t.sentOn} ${formatShortDateTime(createdAt, langue)}`,
            decidedAt && `${t.handledOn} ${formatShortDate(decidedAt, langue)}`,
          ]}
        />
      </div>
      {detail.length > 0 && (
        <div>
          {detail.map((fait) => (
            <p key={fait}>
              <TexteChiffre>{fait}</TexteChiffre>
            </p>
          ))}
        </div>
      )}
      {reason && (
        <p className="text-sm">
          {t.reason} « <bdi>{reason}</bdi> »
        </p>
      )}
      {officeNote && (
        <p className="text-sm">
          <b>{t.officeReply}</b> <bdi>{officeNote}</bdi>
        </p>
      )}
      {message}
      {demande.cancellable && (
        <div>
          <BoutonOccupe
            type="button"
            occupe={occupe}
            texte={t.cancelMine}
            texteOccupe={mdp.sending}
            className={boutonSecondPetit}
            onClick={annuler}
          />
        </div>
      )}
    </li>
  );
}
