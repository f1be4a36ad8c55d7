/*
 * Lets a person who isn't signed in replace a forgotten password, and marks a browser tab as left.
 * The first step mails a link with a random token and stores just its hash, with a limit of one
 * hour; the second hashes the token it is sent and uses up the row that matches. The table of
 * resets is what ties the two steps together.
 */
import { randomBytes } from 'node:crypto';
import { findByEmail, setPassword } from '../server/auth/accounts';
import { tokenHash } from '../server/auth/tokens';
import { refuse, text, type Routes } from './route';

export const accountRoutes: Routes = {
  'POST auth/forgot-password': {
    once: true,
    async anybody({ body, db, origin, send }) {
      const account = await findByEmail(db, text(body.email));
      if (account) {
        const token = randomBytes(32).toString('base64url');
        await db.full((tx) =>
          tx.query(`insert into site.password_resets values ($1, $2, now() + interval '1 hour')`, [
            tokenHash(token),
            account.id,
          ]),
        );
        const link = `${origin}/fr/login?reset=${token}`;
        send({ kind: 'email', to: account.email, data: { sujet: 'Nouveau mot de passe', link } });
      }
      // The same answer for an unknown address: nobody learns here who has an account.
      return { ok: true };
    },
  },

  'POST auth/reset-password': {
    once: true,
    async anybody({ body, db }) {
      const password = typeof body.password === 'string' ? body.password : '';
      // Checked before the link is used up, so a password of 7 characters leaves it valid for
      // another try.
      if (password.length < 8) return { ok: false, error: 'weak' };
      // The row goes as it is read, so a link works once, and an expired one is used up too: a
      // second try with it gives "invalid". Nothing reads `others`, yet it runs; it leaves out $1
      // because one statement can't delete the same row twice.
      const [link] = await db.full((tx) =>
        tx.query<{ user_id: string; expired: boolean; email: string }>(
          `with used as (delete from site.password_resets where token_hash = $1 returning user_id, expires_at),
             others as (delete from site.password_resets where user_id in (select user_id from used) and token_hash <> $1)
           select used.user_id, used.expires_at <= now() as expired, u.email from used join auth.users u on u.id = used.user_id`,
          [tokenHash(text(body.token))],
        ),
      );
      if (!link) return { ok: false, error: 'invalid' };
      if (link.expired) return { ok: false, error: 'expired' };
      await setPassword(db, link.user_id, password);
      // Whoever knew the old one is out.
      await db.full((tx) => tx.query('delete from auth.sessions where user_id = $1', [link.user_id]));
      return { ok: true, email: link.email };
    },
  },

  'POST presence/leave': {
    async anybody({ body, caller, db }) {
      // A closing page may send no token; the tab's random id then stands for it.
      if (caller && caller.sub !== text(body.userId)) refuse();
      await db.full((tx) =>
        tx.query(`update user_presence set left_at = now() where user_id = $1 and tab_id = $2`, [
          text(body.userId),
          text(body.tabId),
        ]),
      );
      return { ok: true };
    },
  },
};
