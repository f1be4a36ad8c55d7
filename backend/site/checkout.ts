import { hashOf } from '../../src/core/text/text-hash';
import type { Queryable } from '../server/database';
import { Refusal } from '../server/http';
import { refuse, text, type OpenVisit, type Route, type Visit } from './route';

/** What is taken, for the record of everything that leaves the house. */
export interface Charge {
  student: string;
  amount: number;
  currency: string;
}

/** What the page of a payment says. */
export interface PaymentPage {
  title: string;
  /** On the button, and what is taken at once; null when nothing is. */
  amount: string | null;
  lines: string[];
  /** What the button does when nothing is taken. */
  button?: string;
  /** The day of the month, 1 to 28, on which later charges are taken, has to be chosen. */
  asksDay?: boolean;
}

/** One kind of payment. `page` refuses what is no longer due, and is asked once more right before `paid`. `by`: who pays. */
export interface PaymentKind<Data> {
  page: (tx: Queryable, data: Data, now: Date) => Promise<PaymentPage>;
  /** `day`: the one chosen there. */
  paid: (tx: Queryable, data: Data & { by: string }, now: Date, day: number | null) => Promise<Charge | null>;
}

/**
 * Begins a payment and answers with the address of its page, which stands for those of the card processor and its like:
 * nothing is charged, and the button there says "paid".
 */
export async function beginPayment({ tx, person, origin, send }: Visit, kind: string, data: object) {
  const [checkout] = await tx.query<{ id: string }>(
    'insert into site.checkouts (kind, data) values ($1, $2::jsonb) returning id',
    [kind, JSON.stringify({ ...data, by: person.id })],
  );
  const url = `${origin}/api/checkout/${checkout!.id}`;
  send({ kind: 'payment', to: person.id, data: { kind, url, ...data } });
  return { url };
}

type Kinds = Record<string, PaymentKind<never>>;

/** The two steps of that page: seen, and paid, once. */
export const checkoutRoutes = (kinds: Kinds): Record<'GET checkout/*' | 'POST checkout/*', Route> => ({
  'GET checkout/*': {
    anybody: (visit) =>
      inWords(() =>
        visit.db.full(async (tx) => {
          const { kind, data } = await checkoutOf(
            tx,
            'select kind, data from site.checkouts where id::text = $1',
            visit,
          );
          return html(pageOf(await kinds[kind]!.page(tx, data, new Date(visit.clock()))));
        }),
      ),
  },
  'POST checkout/*': {
    anybody: (visit) =>
      inWords(async () => {
        const now = new Date(visit.clock());
        const { day, promised } = visit.body;
        const charge = await visit.db.full(async (tx) => {
          const taken = 'delete from site.checkouts where id::text = $1 returning kind, data';
          const { kind, data } = await checkoutOf(tx, taken, visit);
          const due = promiseOf(await kinds[kind]!.page(tx, data, now));
          if (promised !== undefined && promised !== due)
            refuse(409, 'Ce paiement a changé depuis que sa page est ouverte.');
          return kinds[kind]!.paid(tx, data, now, Number(text(day)) || null);
        });
        if (charge) visit.send({ kind: 'payment', to: charge.student, data: { charged: charge } });
        return new Response(null, { status: 303, headers: { location: '/' } });
      }),
  },
});

/** Goes back with the form: nothing else is taken than what the page has said, now and later. */
const promiseOf = ({ amount, lines }: PaymentPage) => String(hashOf([amount, ...lines].join('\n')));

async function checkoutOf(tx: Queryable, sql: string, { rest }: OpenVisit): Promise<{ kind: string; data: never }> {
  const [checkout] = await tx.query<{ kind: string; data: never }>(sql, [rest]);
  return checkout ?? refuse(404, 'Ce paiement est déjà fait.');
}

/** Somebody reads these pages: a refusal is one, too. */
async function inWords(work: () => Promise<Response>): Promise<Response> {
  try {
    return await work();
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    return html(`<h1>${escaped(error.message)}</h1><p>Rien de plus n’a été débité.</p>${BACK}`, error.status);
  }
}

// --- The page itself

const BACK = '<p><a href="/">Revenir à l’application</a></p>';

const STYLE = `body{font:1rem/1.5 system-ui,sans-serif;max-width:26rem;margin:2rem auto;padding:0 1rem;color:#121b2e}
button,select{font:inherit;min-height:3rem;width:100%;border-radius:.6rem;border:1px solid #858b96;background:#fff}
button{border:0;background:#1f4b8f;color:#fff;font-weight:600;margin-top:1rem}.amount{font-size:1.75rem;font-weight:600}`;

const escaped = (value: string) => value.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);

function html(body: string, status = 200): Response {
  const page = `<!doctype html><html lang="fr"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>Paiement</title><style>${STYLE}</style><main>${body}</main></html>`;
  return new Response(page, { status, headers: { 'content-type': 'text/html; charset=utf-8' } });
}

const DAYS = Array.from({ length: 28 }, (_, i) => `<option>${i + 1}</option>`).join('');

function pageOf(page: PaymentPage): string {
  const { title, amount, lines, button, asksDay } = page;
  const day = '<p><label>Jour du prélèvement <select name="day" required><option></option>';
  return `<h1>${escaped(title)}</h1>${amount ? `<p class="amount">${escaped(amount)}</p>` : ''}
${lines.map((line) => `<p>${escaped(line)}</p>`).join('')}
<form method="post" enctype="multipart/form-data">
${asksDay ? `${day}${DAYS}</select></label></p>` : ''}<input type="hidden" name="promised" value="${promiseOf(page)}">
<button>${escaped(button ?? `Payer ${amount}`)}</button></form>
<p><small>Paiement d’essai : rien n’est débité.</small></p>${BACK}`;
}
