/*
 * Shows a parent the linked children, the requests still waiting, and a notice for kept pages
 * whose student is no longer in the family. The children come from the active profile context,
 * while requests and kept forms are read here. Opening a row sets the active person and then goes
 * to the dashboard. A sent request closes the dialog, shows a message for six seconds and reads
 * the requests and children again.
 */
import { Clock, TriangleAlert, UserRound, UserRoundPlus, X } from 'lucide-react';
import { useState } from 'react';
import { useAuth } from '../../core/auth/auth-context';
import { cutOff, forgetForm, readKeptForms } from '../../core/files/kept-pages';
import { fetchParentAddRequests, type ChildSummary } from '../../core/parents/parent-service';
import { nomDe } from '../../core/people/full-name';
import { REALTIME_TABLES_PAYMENTS } from '../../core/realtime/realtime-tables';
import { confirmerPerte } from '../../homework/pages/pages-texts';
import { isoler } from '../../l10n/direction';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { hasToPay } from '../../payments/invoices/invoice-action';
import { loadMyPayments } from '../../payments/invoices/my-payments-data';
import { Badge } from '../../ui/badge';
import { boutonSecond, boutonSecondPetit, message as boite } from '../../ui/classes';
import { EmptyState } from '../../ui/empty-state';
import { GlyphePersonnes } from '../../ui/glyphs';
import { useParametresRoute, useRouteurAppli } from '../../ui/links';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { Message, useMessage } from '../../ui/message';
import { PageHeader } from '../../ui/page-header';
import { FOND, TRAIT } from '../../ui/tones';
import { useDonnees } from '../../ui/use-donnees';
import { initialsOf } from '../initials';
import { useActiveProfile } from './active-profile-context';
import { AddChildRequestDialog } from './add-child-dialog';
import { PARENT_DASHBOARD_TEXTS, type TextesParent } from './parent-dashboard-texts';
import { LigneEspace } from './space-row';

const DUREE_SUCCES_MS = 6_000;

export default function ParentDashboardPage() {
  const { user } = useAuth();
  const langue = useLangueAppli();
  const tr = PARENT_DASHBOARD_TEXTS[langue];
  const { photo } = useTextesAppli();
  // Null means unread and an empty list means no child, so the loader and the empty state can't
  // appear together. After a failed read the known rows stay, below an error line.
  const { children: enfants, childrenFailed, switchTo, refreshChildren } = useActiveProfile();
  const routeur = useRouteurAppli();
  const { locale } = useParametresRoute();
  const userId = user?.id ?? null;
  // Without a user id nothing is fetched and the list is empty.
  const demandes = useDonnees(
    () => (userId ? fetchParentAddRequests(userId) : Promise.resolve([])),
    [userId],
    ['parent_add_requests'],
  );
  // Empty while the requests are unread too, which keeps the amber section away until there is
  // something to put in it.
  const enAttente = (demandes.donnees ?? []).filter((demande) => demande.status === 'pending');
  // No table is named for these forms, so supprimerPages has to ask for the new reading itself.
  const { donnees: formes, recharger: relireFormes } = useDonnees(readKeptForms, []);
  // Waits until user, children and forms are all there. With the children unread, the family would
  // consist of the parent alone, and the pages of a linked child would look cut off. The parent's
  // own id belongs in the list for the same reason.
  const perdus = userId && enfants && formes && cutOff(formes, [userId, ...enfants.map(({ id }) => id)]);
  const [ajout, setAjout] = useState(false);
  const [message, dire] = useMessage();

  // Serves the children's rows and the parent's own. The person is set before the navigation, so
  // that the dashboard opens on the right space.
  function entrer(id: string) {
    switchTo(id);
    routeur.push(`/${locale}/dashboard`);
  }

  // Removes the kept forms of one student once the parent has confirmed the loss; a form without a
  // student is left alone. The new reading waits for all removals, otherwise it could still find
  // some of the forms and keep the notice on the page.
  async function supprimerPages(enfantId: string) {
    if (!(await confirmerPerte(langue))) return;
    const siennes = (formes ?? []).filter(({ student }) => student?.id === enfantId);
    await Promise.all(siennes.map(({ name }) => forgetForm(name)));
    void relireFormes();
  }

  // Reads both lists because one error line may stand for both: when the children fail, the line
  // for the requests is held back, and this retry has to cover them.
  function relire() {
    void demandes.recharger();
    refreshChildren();
  }

  // The dialog calls this after it has dropped its draft. The new request reaches the pending
  // section through relire, not by being added here.
  function demandeEnvoyee() {
    setAjout(false);
    dire('emerald', tr.addRequestSent, DUREE_SUCCES_MS);
    relire();
  }

  return (
    <div className="mx-auto flex max-w-2xl flex-col gap-4">
      <PageHeader kicker={tr.kicker} title={tr.back} subtitle={tr.intro} icon={GlyphePersonnes} />
      {childrenFailed && <LigneErreur recharger={relire} />}
      {user?.alsoStudent && (
        <LigneEspace signe={<UserRound />} nom={tr.monEspace} ouvrir={tr.open} entrer={() => entrer(user.id)} />
      )}
      {!enfants && !childrenFailed && <Chargement texte={tr.loading} />}
      {enfants?.length === 0 && <EmptyState icon={TriangleAlert} title={tr.noChild} description={tr.noChildHint} />}
      {enfants?.map((enfant) => (
        <LigneEspace
          key={enfant.id}
          signe={initialsOf(enfant.firstName.trim() || '?', enfant.lastName)}
          nom={nomDe(enfant)}
          details={<DetailsEnfant enfant={enfant} tr={tr} />}
          ouvrir={tr.open}
          entrer={() => entrer(enfant.id)}
        />
      ))}
      {[...(perdus || [])].map(([id, nom]) => (
        <Message key={id} ton="amber">
          <p>{`${tr.pagesCutOff(isoler(nom, langue))} ${tr.noChildHint}`}</p>
          <button type="button" onClick={() => supprimerPages(id)} className={`${boutonSecondPetit} mt-2`}>
            <X />
            {photo.retirer}
          </button>
        </Message>
      ))}
      {demandes.erreur && !childrenFailed && <LigneErreur recharger={demandes.recharger} />}
      {enAttente.length > 0 && (
        <section className={`${boite} ${FOND.amber} ${TRAIT.amber}`}>
          <Clock />
          <div className="min-w-0">
            <h2 className="font-semibold">{tr.pendingAddRequests}</h2>
            <ul>
              {enAttente.map((demande) => (
                <li key={demande.id}>
                  <bdi>
                    {demande.firstName} {demande.lastName}
                  </bdi>{' '}
                  — {tr.pendingSuffix}
                </li>
              ))}
            </ul>
          </div>
        </section>
      )}
      {message}
      <button type="button" onClick={() => setAjout(true)} className={`${boutonSecond} sm:self-start`}>
        <UserRoundPlus />
        {tr.requestAddStudent}
      </button>
      {ajout && <AddChildRequestDialog tr={tr} onClose={() => setAjout(false)} onRequested={demandeEnvoyee} />}
    </div>
  );
}

/**
 * Impaye is mounted just for a child with a count above zero, so the others cost no reading of
 * invoices. With counts of 0, 2 and 0, one child's payments are loaded.
 */
function DetailsEnfant({ enfant, tr }: { enfant: ChildSummary; tr: TextesParent }) {
  return (
    <span className="flex flex-wrap items-center gap-2 text-sm text-muted">
      <span>{tr.sessions(enfant.activeSessions)}</span>
      {enfant.unpaidPayments > 0 && <Impaye enfant={enfant} tr={tr} />}
    </span>
  );
}

/** What the site has counted may be for a card to take. Where the invoices can't be read, its count holds. */
function Impaye({ enfant, tr }: { enfant: ChildSummary; tr: TextesParent }) {
  // Once read, the invoices decide, even if a later reading fails. Until then there is neither
  // data nor error, so no badge flashes up. An error without data shows the badge, since the count
  // that brought us here was above zero.
  const { donnees, erreur } = useDonnees(() => loadMyPayments(enfant.id), [enfant.id], REALTIME_TABLES_PAYMENTS);
  return (donnees ? hasToPay(donnees) : erreur) && <Badge color="danger">{tr.unpaid}</Badge>;
}
