/**
 * Every build-time setting, with its default. The defaults serve the app together with its local backend from one address.
 * Only "npm run build" reads settings: the demo and the tests must never reach a real service.
 */
const env: Partial<ImportMetaEnv> = import.meta.env.MODE === 'production' ? import.meta.env : {};
const ici = typeof location === 'undefined' ? 'http://127.0.0.1:5180' : location.origin;

function adresse(valeur: string | undefined, defaut: string): string {
  return (valeur || defaut).replace(/\/+$/, '');
}

/** The hosted backend (tables, sign-in, storage, change feed) and its public key. */
export const BACKEND_URL = adresse(env.VITE_BACKEND_URL, ici);
export const BACKEND_PUBLIC_KEY: string = env.VITE_BACKEND_PUBLIC_KEY || 'local-public-key';

/** The centre's web sites: staff (also all "/api/" calls), students, and the main one. */
export const STAFF_SITE_URL = adresse(env.VITE_STAFF_SITE_URL, ici);
export const STUDENT_SITE_URL = adresse(env.VITE_STUDENT_SITE_URL, ici);
export const MAIN_SITE_URL = adresse(env.VITE_MAIN_SITE_URL, ici);

/** Where people write to the two offices, unless their settings name another address. */
export const OFFICE_EMAILS = {
  brothers: env.VITE_OFFICE_EMAIL_BROTHERS || 'bureau.freres@nuvrel.test',
  sisters: env.VITE_OFFICE_EMAIL_SISTERS || 'bureau.soeurs@nuvrel.test',
};

/** Push messages need google-services.json in the phone's package: registering without it ends the app. */
export const PUSH_ENABLED = env.VITE_PUSH_ENABLED === 'true';

/** Web push in browsers: the centre's public key, and the site's worker that shows the messages. */
export const WEB_PUSH_KEY: string = env.VITE_WEB_PUSH_KEY || '';
export const PUSH_WORKER: string = env.VITE_PUSH_WORKER || '/sw.js';

/** An outside service that keeps some books behind share links: the hosts of its links, and those that say where a file lies. */
const hotes = (valeur: string | undefined) => (valeur ?? '').split(/[\s,]+/).filter(Boolean);
export const SHARE_LINK_HOSTS = hotes(env.VITE_SHARE_LINK_HOSTS);
export const SHORT_SHARE_LINK_HOSTS = hotes(env.VITE_SHORT_SHARE_LINK_HOSTS);
export const SHARE_API_HOSTS = hotes(env.VITE_SHARE_API_HOSTS);
