/*
 * Turns a paid payment into a one-page PDF receipt, built in memory for each request. The id from
 * the path selects the payment, and an id that matches no paid one gets a 404 in plain text.
 */
import { ecrireMontant } from '../../src/l10n/money';
import type { Routes } from './route';

const METHODS: Record<string, string> = {
  stripe: 'par carte',
  paypal: 'avec PayPal',
  wise: 'par virement',
  bank_transfer: 'par virement',
  cash: 'en espèces',
};

export const receiptRoutes: Routes = {
  // Opened as a link, so without a sign-in: whoever has the invoice's id may see its amount, and no name.
  'GET receipt/*': {
    anybody: async ({ db, rest }) => {
      // The id is compared as text, so a malformed one finds nothing instead of failing in a cast.
      // The left join keeps payments that belong to no session.
      const [paid] = await db.full((tx) =>
        tx.query<{ amount: number; currency: string | null; day: string; method: string | null; ref: string | null }>(
          `select p.amount::float as amount, p.currency, to_char(coalesce(p.paid_date, p.due_date), 'DD/MM/YYYY') as day,
             p.method, s.ref
           from payments p left join sessions s on s.id = p.session_id where p.id::text = $1 and p.status = 'paid'`,
          [rest],
        ),
      );
      if (!paid) return new Response('Reçu inconnu', { status: 404 });
      // Loaded only once there is a receipt to draw.
      const { PDFDocument, StandardFonts } = await import('pdf-lib');
      const pdf = await PDFDocument.create();
      const font = await pdf.embedFont(StandardFonts.Helvetica);
      const page = pdf.addPage([420, 595]);
      const lines = [
        'Reçu de paiement',
        ecrireMontant(paid.amount, paid.currency),
        `Payé le ${paid.day} ${METHODS[paid.method ?? ''] ?? ''}`,
        ...(paid.ref ? [`Session ${paid.ref}`] : []),
        `Reçu ${rest.slice(0, 8).toUpperCase()}`,
      ];
      // PDF heights count from the bottom, so lines go down by subtracting: 520, 492, 464. The
      // title and the amount are larger.
      lines.forEach((line, i) => page.drawText(line, { x: 48, y: 520 - i * 28, size: i < 2 ? 18 : 12, font }));
      return new Response(new Uint8Array(await pdf.save()), { headers: { 'content-type': 'application/pdf' } });
    },
  },
};
