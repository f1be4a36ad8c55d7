import type { Queryable } from '../server/database';
import { refuse, type OpenVisit, type Visit } from './route';

/** What a payment leads to. */
export type Paid<Data> = (tx: Queryable, data: Data, now: Date) => Promise<void>;

/**
 * Begins a payment and answers with the address of its page, which stands for those of the card processor: nothing is
 * charged, and the button there says "paid".
 */
export async function beginPayment({ tx, person, origin, send }: Visit, kind: string, data: object) {
  const [checkout] = await tx.query<{ id: string }>(
    'insert into site.checkouts (kind, data) values ($1, $2::jsonb) returning id',
    [kind, JSON.stringify(data)],
  );
  const url = `${origin}/api/checkout/${checkout!.id}`;
  send({ kind: 'payment', to: person.id, data: { kind, url, ...data } });
  return { url };
}

const PAGE = `<!doctype html><html lang="fr"><meta name="viewport" content="width=device-width"><title>Paiement</title>
<form method="post"><h1>Paiement d’essai</h1><p>Rien n’est débité.</p><button>Payer</button></form></html>`;

/** The two steps of that page: seen, and paid, once. */
export const showCheckout = {
  anybody: async () => new Response(PAGE, { headers: { 'content-type': 'text/html; charset=utf-8' } }),
};

export function payCheckout(paid: Record<string, Paid<never>>) {
  return {
    anybody: async ({ db, rest, clock }: OpenVisit) => {
      await db.full(async (tx) => {
        const [checkout] = await tx.query<{ kind: string; data: never }>(
          'delete from site.checkouts where id::text = $1 returning kind, data',
          [rest],
        );
        if (!checkout) return refuse(404, 'Ce paiement est déjà fait.');
        await paid[checkout.kind]!(tx, checkout.data, new Date(clock()));
      });
      return new Response(null, { status: 303, headers: { location: '/' } });
    },
  };
}
