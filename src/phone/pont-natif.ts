/*
 * Carries the app's requests to what lies outside its page: other sites, the phone's
 * notifications, the push token and the update package. Pages are opened by leaving the current
 * one, and only while online. Local notices and push messages meet here: an incoming message is
 * shown as a local notice, and a tap on either leads to a path of the app through `allerA`. The
 * token request and the tap listener are kept at module level, so that repeated calls don't set
 * them up twice.
 */
import { version } from '../../package.json';
import { afficherAlerte } from '../core/alerts';
import { webAddress } from '../core/text/web-address';
import { BACKEND_URL } from '../settings';
import { allerA } from './navigation';
import { leTelephone, type NotificationsLocales, type Telephone } from './phone';
import { SITE_BUREAU } from './site-addresses';

export const VERSION_APPLI = version;
const DEPOT = `${BACKEND_URL}/storage/v1/object/public/appli-bureau`;
export const URL_MANIFESTE_MAJ = `${DEPOT}/android.json`;
export const URL_PAQUET_ANDROID = `${DEPOT}/Nuvrel-Android.apk`;

/** The link of the app's own update notice: a tap on it fetches the new package. */
export const LIEN_MISE_A_JOUR = 'maj:redemarrer';
/**
 * How long a token may take before the request ends with null.
 */
const LIMITE_JETON_MS = 20_000;

export interface EtatMiseAJour {
  statut: 'prete' | 'a-jour';
  version: string;
  enCours: false;
}

export interface NotificationLocale {
  titre: string;
  corps: string;
  lien?: string;
}

/** Everything that reaches outside the app's page. */
export const pontNatif = {
  version: () => VERSION_APPLI,
  ouvrirClasse(url: string): void {
    // Any other address is dropped without a word.
    if (url.startsWith('https://')) quitter(url);
  },
  /** A page of another service, such as a payment's; false when it can't be opened. A phone shows it in its browser. */
  ouvrirPage(url: string): boolean {
    return webAddress(url) !== null && quitter(url);
  },
  ouvrirSite(chemin: string): void {
    quitter(SITE_BUREAU + chemin);
  },
  notifier(notification: NotificationLocale): void {
    void notifier(notification);
  },
  preparerNotifications(): void {
    void accesNotificationsLocales();
  },
  /** Takes the app's notifications out of the phone's list. */
  async effacerNotifications(): Promise<void> {
    await (await leTelephone()).notifications?.effacer();
  },
  jetonNotifications(): Promise<string | null> {
    // Callers share one request, and its answer is kept, null included, until `rendreJeton` clears
    // it.
    jeton ??= demanderJeton();
    return jeton;
  },
  async rendreJeton(): Promise<void> {
    // The old listeners go before the promise is cleared, so the next request adds its own without
    // doubling them.
    await (await leTelephone()).push?.annuler();
    jeton = null;
  },
  etatMiseAJour,
  redemarrer(): void {
    quitter(URL_PAQUET_ANDROID);
  },
};

/** Without network, the browser's own error page would stand where the app was. */
function quitter(adresse: string): boolean {
  if (navigator.onLine) location.assign(adresse);
  else afficherAlerte('no_answer');
  return navigator.onLine;
}

let jeton: Promise<string | null> | null = null;
/**
 * Starts from the clock, so that a new run seldom reuses the id of a notice still in the phone's
 * list. At 1,700,123,456 seconds it starts at 123456, and the first notice gets 123457.
 */
let compteurNotifications = Math.floor(Date.now() / 1000) % 1_000_000;
const ecoutes = new WeakSet<NotificationsLocales>();

/**
 * Compares part by part as numbers: 1.10 is newer than 1.9, though not as text. A missing or
 * unreadable part counts as 0, so 2 and 2.0 are equal and neither is newer.
 */
export function versionPlusRecente(a: string, b: string): boolean {
  const [x, y] = [a, b].map((version) => version.split('.').map((partie) => parseInt(partie, 10) || 0)) as [
    number[],
    number[],
  ];
  for (let i = 0; i < Math.max(x.length, y.length); i += 1) {
    const ecart = (x[i] ?? 0) - (y[i] ?? 0);
    if (ecart !== 0) return ecart > 0;
  }
  return false;
}

async function etatMiseAJour(): Promise<EtatMiseAJour | null> {
  try {
    // The changing query and `no-store` keep an old manifest in a cache from hiding a new version.
    const reponse = await fetch(`${URL_MANIFESTE_MAJ}?t=${Date.now()}`, { cache: 'no-store' });
    if (!reponse.ok) return null;
    const { version } = (await reponse.json()) as { version?: unknown };
    if (typeof version !== 'string' || !version) return null;
    return { statut: versionPlusRecente(version, VERSION_APPLI) ? 'prete' : 'a-jour', version, enCours: false };
  } catch {
    return null;
  }
}

async function notifier({ titre, corps, lien = '' }: NotificationLocale): Promise<void> {
  try {
    const notifications = await accesNotificationsLocales();
    compteurNotifications += 1;
    await notifications?.programmer({ id: compteurNotifications, title: titre, body: corps, extra: { lien } });
  } catch {
    // A notice that the phone refuses to show is still in the app's own list.
  }
}

async function accesNotificationsLocales(): Promise<NotificationsLocales | null> {
  try {
    const { notifications } = await leTelephone();
    if (!notifications) return null;
    // Listens once per object, however often access is asked for; otherwise one tap would be
    // followed several times. This comes before the permission, so taps are heard whatever the
    // user answers.
    if (!ecoutes.has(notifications)) {
      ecoutes.add(notifications);
      notifications.surAppui((extra) => {
        const lien = lienDe(extra);
        if (lien === LIEN_MISE_A_JOUR) pontNatif.redemarrer();
        else suivre(lien);
      });
    }
    return (await notifications.autorisees()) ? notifications : null;
  } catch {
    return null;
  }
}

async function demanderJeton(): Promise<string | null> {
  const { push } = await leTelephone();
  if (!push) return null;
  return new Promise((resolve) => {
    // Token, error and time limit all end here. The first settles the promise; later calls change
    // nothing.
    const rendre = (valeur: unknown) => {
      clearTimeout(limite);
      resolve(typeof valeur === 'string' ? valeur : null);
    };
    const limite = setTimeout(() => rendre(null), LIMITE_JETON_MS);
    enregistrer(push, rendre).catch(() => rendre(null));
  });
}

async function enregistrer(push: NonNullable<Telephone['push']>, rendre: (jeton: unknown) => void): Promise<void> {
  // The listeners stand before `enregistrer` is called, because the token arrives as an event and
  // not as its result.
  push.surJeton(rendre);
  push.surErreur(() => rendre(null));
  push.surMessage(({ title, body, data }) => {
    const lien = lienDe(data);
    // A message from outside may name a place of the app, never start a download.
    pontNatif.notifier({ titre: title || 'Nuvrel', corps: body ?? '', lien: lien.startsWith('/') ? lien : '' });
  });
  // Only paths are followed here, so the update link does nothing when it comes with a push
  // message.
  push.surAppui((data) => suivre(lienDe(data)));
  // A refused permission answers null at once, without waiting out the 20 seconds.
  if (await push.autorises()) await push.enregistrer();
  else rendre(null);
}

/**
 * The data may have any shape: without a text under `lien`, the result is an empty link, which
 * `suivre` ignores.
 */
function lienDe(donnees: unknown): string {
  const lien = (donnees as { lien?: unknown } | null | undefined)?.lien;
  return typeof lien === 'string' ? lien : '';
}

function suivre(lien: string): void {
  if (lien.startsWith('/')) allerA(lien);
}
