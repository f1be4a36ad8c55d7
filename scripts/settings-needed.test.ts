/*
 * Resolves the project's Vite configuration under stubbed settings and expects a production build
 * to be refused when one is missing or the public key is a secret one.
 */
import { resolveConfig } from 'vite';
import { expect, it, vi } from 'vitest';

it('builds no app for users without the settings by which it finds the backend, or with its secret key', async () => {
  vi.stubEnv('VITE_BACKEND_URL', 'https://backend.test');
  vi.stubEnv('VITE_BACKEND_PUBLIC_KEY', 'key');
  vi.stubEnv('VITE_STAFF_SITE_URL', '');
  await expect(resolveConfig({}, 'build', 'production')).rejects.toThrow('Missing: VITE_STAFF_SITE_URL.');
  // The same empty setting passes in the mode "test": the demand depends on the mode, not on the
  // command.
  await resolveConfig({}, 'build', 'test');
  vi.stubEnv('VITE_STAFF_SITE_URL', 'https://staff.test');
  await resolveConfig({}, 'build', 'production');

  const claims = Buffer.from('{"role":"service_role"}').toString('base64url');
  // Two forms of secret key: a token whose middle part holds the role as encoded claims, and a key
  // marked by its prefix.
  for (const secret of [`e30.${claims}.c2lnbg`, 'sb_secret_c2lnbg']) {
    vi.stubEnv('VITE_BACKEND_PUBLIC_KEY', secret);
    await expect(resolveConfig({}, 'build', 'production')).rejects.toThrow(
      'VITE_BACKEND_PUBLIC_KEY holds the secret key',
    );
  }
});
