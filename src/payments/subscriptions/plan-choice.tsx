import { ChoixDecrits } from '../../ui/choice';
import type { PlanType } from './subscriptions-service';

const PLANS: readonly PlanType[] = ['4weeks', 'monthly'];

interface Props {
  libelle: string;
  libelleCache?: boolean;
  textes: Record<PlanType, { title: string; hint: string }>;
  valeur: PlanType;
  changer: (plan: PlanType) => void;
  /** Of the monthly plan, which leaves the rhythm of the sessions. */
  ton?: 'amber';
}

/** At each renewal of the session, or on a day of the month. */
export function PlanChoice({ textes, ton, ...props }: Props) {
  return (
    <ChoixDecrits
      {...props}
      options={PLANS.map((plan) => ({
        valeur: plan,
        ton: plan === 'monthly' ? ton : undefined,
        texte: (
          <>
            <b className="block">{textes[plan].title}</b>
            <span className="block text-sm">{textes[plan].hint}</span>
          </>
        ),
      }))}
    />
  );
}
