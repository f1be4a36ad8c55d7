/*
 * Shows people the testimonial that they have written, with the office's decision on it, above the
 * form to write or change it. The reading is kept here and handed down: the editor can ask for a
 * new one, or put in a newer state that it has learnt of while saving.
 */
import { Quote } from 'lucide-react';
import { useAuth } from '../../core/auth/auth-context';
import type { AuthUser } from '../../core/auth/auth-user';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { EtatListe } from '../../ui/list-state';
import { Message } from '../../ui/message';
import { PageHeader } from '../../ui/page-header';
import { useDonnees } from '../../ui/use-donnees';
import { useEnvoi } from '../../ui/use-envoi';
import { useFocusTarget } from '../../ui/use-focus-target';
import { TestimonialEditor } from './testimonial-editor';
import { fetchMyTestimonial, type Testimonial } from './testimonial-service';
import { TESTIMONIAL_TEXTS } from './testimonial-texts';

/** What somebody says of the centre on its public site; the office reads it first. */
export default function MyTestimonialPage() {
  const { user } = useAuth();
  // The key gives another account a fresh component, so that nothing read or typed for the
  // previous one stays. Without a user nothing is rendered.
  return user && <MonTemoignage key={user.id} user={user} />;
}

function MonTemoignage({ user }: { user: AuthUser }) {
  const t = TESTIMONIAL_TEXTS[useLangueAppli()];
  // The result is wrapped in an object because null is a valid answer: { temoignage: null } says
  // that there is none, while missing data says that it isn't known. The editor appears only in
  // the first case or with a testimonial.
  const etat = useDonnees(
    async () => ({ temoignage: await fetchMyTestimonial(user.id) }),
    [user.id],
    ['student_testimonials'],
  );
  const envoi = useEnvoi();
  const { temoignage = null } = etat.donnees ?? {};
  return (
    <div className="flex flex-col gap-5">
      <PageHeader kicker={t.kicker} title={t.title} subtitle={t.subtitle} icon={Quote} />
      <EtatListe etat={etat}>
        {temoignage && <Etat {...temoignage} />}
        {etat.donnees && (
          <TestimonialEditor
            {...{ user, temoignage, envoi }}
            recharger={etat.recharger}
            suivre={(autre) => etat.anticiper({ temoignage: autre })}
          />
        )}
      </EtatListe>
    </div>
  );
}

const ETATS = {
  pending: ['amber', 'statusPending', 'pendingHint'],
  approved: ['emerald', 'statusApproved', 'approvedHint'],
  rejected: ['rose', 'statusRejected', 'rejectedHint'],
} as const;

function Etat({ id, status, adminNote }: Testimonial) {
  const t = TESTIMONIAL_TEXTS[useLangueAppli()];
  // A status outside the table is shown as pending.
  const [ton, titre, suite] = ETATS[status] ?? ETATS.pending;
  return (
    <div {...useFocusTarget().focusProps(id)}>
      <Message ton={ton}>
        <b className="block">{t[titre]}</b>
        {t[suite]}
        {adminNote && (
          <p dir="auto" className="mt-2 font-semibold">
            « {adminNote} »
          </p>
        )}
      </Message>
    </div>
  );
}
