/*
 * Shows a student's certificates and requests, with the form for a new request above them. One
 * load brings both lists and the number of acquired levels; the form gets that number and a way to
 * load again. The form stands outside the part that depends on the state of the load, so it is
 * there from the start and copes with a number that isn't known yet.
 */
import { Ban, CircleCheck, CircleX, Clock, ExternalLink, FileBadge, ListChecks } from 'lucide-react';
import { formatFullDate } from '../../l10n/dates';
import { estLangue, langueDonnees, NOMS_LANGUES } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { SITE_BUREAU } from '../../phone/site-addresses';
import { Badge } from '../../ui/badge';
import { SectionCard } from '../../ui/cards';
import { boutonSecondPetit } from '../../ui/classes';
import { EmptyState } from '../../ui/empty-state';
import { GlypheAttestation } from '../../ui/glyphs';
import { EtatListe } from '../../ui/list-state';
import { pourEleves } from '../../ui/page-guard';
import { PageHeader } from '../../ui/page-header';
import { Suite } from '../../ui/sequence';
import { useDonnees } from '../../ui/use-donnees';
import { useFocusTarget } from '../../ui/use-focus-target';
import { AttestationRequestForm } from './attestation-request-form';
import { attestationTypeLabel } from './attestation-types';
import {
  type Attestation,
  type AttestationRequest,
  fetchAcquiredLevels,
  fetchStudentAttestationRequests,
  fetchStudentAttestations,
} from './attestations-service';
import { MY_ATTESTATIONS_TEXTS } from './my-attestations-texts';

/**
 * The three reads run side by side and succeed or fail together: if one fails, the page gets no
 * partial data. Only the number of levels is kept, as the form needs no more.
 */
async function charger(studentId: string) {
  const [attestations, demandes, niveaux] = await Promise.all([
    fetchStudentAttestations(studentId),
    fetchStudentAttestationRequests(studentId),
    fetchAcquiredLevels(studentId),
  ]);
  return { attestations, demandes, niveauxAcquis: niveaux.length };
}

/** A student's certificates, and the requests for them. */
export default pourEleves(function MyAttestationsPage({ user }) {
  const t = MY_ATTESTATIONS_TEXTS[useLangueAppli()];
  // Names the tables behind the three reads. The marks are among them because the acquired levels
  // are worked out from them.
  const etat = useDonnees(
    () => charger(user.id),
    [user.id],
    ['attestations', 'attestation_requests', 'student_evaluations'],
  );
  // Until there is data the lists are empty but the number of levels is null, not 0: with 0 the
  // form would say that no level certificate can be had.
  const { attestations = [], demandes = [], niveauxAcquis = null } = etat.donnees ?? {};
  return (
    <div className="flex flex-col gap-4">
      <PageHeader kicker={t.kicker} title={t.title} subtitle={t.subtitle} icon={GlypheAttestation} />
      <AttestationRequestForm user={user} niveauxAcquis={niveauxAcquis} recharger={etat.recharger} />
      <EtatListe etat={etat}>
        {attestations.length === 0 ? (
          <EmptyState icon={FileBadge} title={t.noneAvailable} />
        ) : (
          <SectionCard title={t.available} icon={FileBadge} padded={false}>
            <ul className="divide-y divide-line">
              {attestations.map((attestation) => (
                <Document key={attestation.id} attestation={attestation} />
              ))}
            </ul>
          </SectionCard>
        )}
        <SectionCard title={t.myRequests} icon={ListChecks} padded={demandes.length === 0}>
          {demandes.length === 0 ? (
            <p className="text-muted">{t.noRequests}</p>
          ) : (
            <ul className="divide-y divide-line">
              {demandes.map((demande) => (
                <Demande key={demande.id} demande={demande} />
              ))}
            </ul>
          )}
        </SectionCard>
      </EtatListe>
    </div>
  );
});

/**
 * One issued document. Its link opens the staff site, also for students and parents, and is left
 * out when the document has no share token.
 */
function Document({ attestation }: { attestation: Attestation }) {
  const langue = useLangueAppli();
  const t = MY_ATTESTATIONS_TEXTS[langue];
  const { id, serial, type, language, issuedOn, shareToken } = attestation;
  // The class is taken out of the focus props and joined with the row's own below; spread along
  // with the rest it would be overwritten by the className that follows.
  const { className, ...cible } = useFocusTarget().focusProps(id);
  // The token is encoded because it forms a part of the path, where a character such as "/" would
  // split it. The serial stands in a bdi, so that its direction doesn't disturb an Arabic line.
  return (
    <li {...cible} className={`flex flex-wrap items-center gap-3 p-4 ${className}`}>
      <div className="min-w-0 flex-1 basis-52">
        <h3 className="font-semibold">{attestationTypeLabel(type, langue)}</h3>
        <Suite
          className="text-sm text-muted"
          parties={[
            <bdi key="serial">{serial}</bdi>,
            `${t.issued} ${formatFullDate(issuedOn, langue)}`,
            language.toUpperCase(),
          ]}
        />
      </div>
      {shareToken && (
        <a
          href={`${SITE_BUREAU}/${langueDonnees(langue)}/attestation-view/${id}/${encodeURIComponent(shareToken)}`}
          target="_blank"
          rel="noopener noreferrer"
          className={boutonSecondPetit}
        >
          <ExternalLink className="size-4" />
          {t.view}
        </a>
      )}
    </li>
  );
}

/**
 * The look of each status; "texte" is a key of the page's texts, not the text itself.
 */
const ETATS = {
  pending: { couleur: 'warning', signe: Clock, texte: 'stPending' },
  done: { couleur: 'success', signe: CircleCheck, texte: 'stDone' },
  rejected: { couleur: 'danger', signe: CircleX, texte: 'stRejected' },
  cancelled: { couleur: 'neutral', signe: Ban, texte: 'stCancelled' },
} as const;

/**
 * One request with its status. The reason for a rejection shows only while the status is
 * "rejected", even if the row holds one otherwise.
 */
function Demande({ demande }: { demande: AttestationRequest }) {
  const langue = useLangueAppli();
  const t = MY_ATTESTATIONS_TEXTS[langue];
  const { id, type, language, status, requestedOn, rejectReason } = demande;
  // The status comes from the database unchecked, so one that isn't in the table is shown as
  // pending instead of breaking the page. The icon is renamed with a capital because JSX takes a
  // lowercase name for an HTML tag.
  const { couleur, signe: Signe, texte } = ETATS[status] ?? ETATS.pending;
  const { className, ...cible } = useFocusTarget().focusProps(id);
  // The language is a plain string here: its name is looked up only if the app knows it, otherwise
  // that part of the line is false.
  return (
    <li {...cible} className={`flex flex-col gap-1 p-4 ${className}`}>
      <div className="flex flex-wrap items-start gap-x-3 gap-y-1">
        <h3 className="flex-1 basis-32 font-semibold">{attestationTypeLabel(type, langue)}</h3>
        <Badge color={couleur}>
          <Signe className="me-1 size-4" />
          {t[texte]}
        </Badge>
      </div>
      <Suite
        className="text-sm text-muted"
        parties={[
          estLangue(language) && NOMS_LANGUES[language],
          `${t.requestedOn} ${formatFullDate(requestedOn, langue)}`,
        ]}
      />
      {status === 'rejected' && rejectReason && (
        <p className="text-sm">
          <b>{t.reason}</b> : <bdi>{rejectReason}</bdi>
        </p>
      )}
    </li>
  );
}
