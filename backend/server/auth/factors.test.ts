/*
 * Runs the whole backend on demo data and checks what an account with a verified factor may do
 * before and after its second step. Raw requests go straight into the backend's handler, while the
 * client library goes through a real server, which the change feed's socket needs. Both tests
 * share one backend and one account, and their order counts: the first needs the factor that the
 * second removes.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { DEMO_FACTOR, DEMO_RECOVERY_CODE } from '../../demo/settings';
import { createBackend, type Backend } from '../backend';
import { serve } from '../server';
import { clientOf } from '../testing';
import { totpCode } from './totp';

const { email, secret } = DEMO_FACTOR;
const password = 'nuvrel-demo';
let backend: Backend;
let server: Awaited<ReturnType<typeof serve>>;

beforeAll(async () => {
  backend = await createBackend({ demo: true });
  // Port 0 lets the system pick a free port; withPassword reads it back from the server.
  server = await serve(backend, { port: 0 });
});
afterAll(async () => {
  await server.close();
  await backend.close();
});

async function withPassword() {
  const client = clientOf(backend, `http://127.0.0.1:${server.port}`);
  const { data } = await client.auth.signInWithPassword({ email, password });
  // The demo account must have a factor: without one `factors` is missing and this line throws.
  return { client, token: data.session!.access_token, factor: data.user!.factors![0]!.id, id: data.user!.id };
}

/** What a raw request answers: its status, and the service's reason. */
async function ask(token: string, method: string, path: string, body?: object) {
  const headers = { apikey: 'public-key', authorization: `Bearer ${token}`, 'content-type': 'application/json' };
  // Without a body this stays undefined, since a GET request can't be built with one.
  const init = { method, headers, body: body && JSON.stringify(body) };
  const response = await backend.handle(new Request(`http://127.0.0.1${path}`, init));
  const answer = (await response.json()) as { code?: string; error_code?: string };
  // A sign-in refusal carries its status in `code` and the reason in `error_code`, so that field
  // is asked first.
  return [response.status, answer.error_code ?? answer.code];
}

it('reads and changes nothing with the password alone', async () => {
  const { client, token, factor, id } = await withPassword();
  const closed: [string, string, object?][] = [
    ['GET', '/rest/v1/profiles?select=id'],
    ['PATCH', `/rest/v1/profiles?id=eq.${id}`, { recovery_codes: [] }],
    ['POST', '/rest/v1/rpc/rpc_presence_offline', {}],
    ['POST', '/storage/v1/object/sign/homework-submissions/x.jpg', { expiresIn: 60 }],
    ['POST', '/api/push/send', { userIds: [id] }],
    ['GET', '/api/teacher/my-rank'],
  ];
  for (const [method, path, body] of closed) {
    expect([path, await ask(token, method, path, body)]).toEqual([path, [401, 'PGRST301']]);
  }
  const refused = async (method: string, path: string, body?: object) => ask(token, method, `/auth/v1/${path}`, body);
  // The status goes by method: 403 for POST, 422 for DELETE, 401 for PUT. Reading the user stays
  // open, though PUT on the same path doesn't.
  expect(await refused('POST', 'factors', { factor_type: 'totp' })).toEqual([403, 'insufficient_aal']);
  expect(await refused('DELETE', `factors/${factor}`)).toEqual([422, 'insufficient_aal']);
  expect(await refused('PUT', 'user', { password: 'un tout autre mot' })).toEqual([401, 'insufficient_aal']);
  expect((await client.auth.getUser()).data.user?.id).toBe(id);

  const heard = vi.fn();
  await new Promise((resolve) =>
    client
      .channel('own')
      .on('system', {}, resolve)
      .on('postgres_changes', { event: '*', schema: 'public', table: 'profiles' }, heard)
      .subscribe(),
  );
  const change = () => backend.db.full((tx) => tx.query('update profiles set phone = phone where id = $1', [id]));
  // The session still owes its code here, so the feed must hold this change back; the one call
  // counted below belongs to the second change.
  await change();
  const { error } = await client.auth.mfa.challengeAndVerify({ factorId: factor, code: totpCode(secret, Date.now()) });
  expect(error).toBeNull();
  await client.realtime.setAuth();
  await new Promise((resolve) => client.channel('later').subscribe(resolve)); // the token has arrived
  await change();
  await vi.waitFor(() => expect(heard).toHaveBeenCalledTimes(1));
  await client.removeAllChannels();
  expect((await client.from('profiles').select('id').eq('id', id)).data).toEqual([{ id }]);
});

it('takes a recovery code once: the factor, the other codes and all sessions go with it', async () => {
  const { client } = await withPassword();
  const recover = async (p_code: string) => (await client.rpc('use_recovery_code', { p_code })).data;
  expect(await recover('AAAAA-AAAAA')).toBe(false);
  expect(await recover(DEMO_RECOVERY_CODE)).toBe(true);
  expect((await client.auth.refreshSession()).error).not.toBeNull();

  const { data } = await client.auth.signInWithPassword({ email, password });
  expect(data.user!.factors).toBeUndefined();
  // No verified factor is left, so owesCode lets a token of the password alone through to the
  // tables.
  expect((await client.from('profiles').select('id').eq('id', data.user!.id)).data).toHaveLength(1);
  expect(await recover(DEMO_RECOVERY_CODE)).toBe(false);
});
