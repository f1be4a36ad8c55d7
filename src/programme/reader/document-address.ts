import { webAddress } from '../../core/text/web-address';
import { urlTelechargement } from '../../l10n/exams';
import { BACKEND_URL, SHARE_API_HOSTS, SHARE_LINK_HOSTS, SHORT_SHARE_LINK_HOSTS } from '../../settings';

function isStored(url: URL | null, folder: RegExp): boolean {
  return url?.host === new URL(BACKEND_URL).host && folder.test(url.pathname);
}

/** Whether the app's own viewer shows it: a PDF, or a book of the centre whatever its name. */
export function opensInViewer(address: string | null | undefined): boolean {
  const url = webAddress(address);
  return /\.pdf$/i.test(url?.pathname ?? '') || isStored(url, /^\/storage\/v1\/object\/(public|sign)\/book-files\//i);
}

/** The address that saves the file in place of showing it, where the app knows one. */
export function withDownloadFlag(address: string): string {
  return isStored(webAddress(address), /^\/storage\/v1\/object\//i) ? urlTelechargement(address, '') : address;
}

/** What a share link of the outside service names; null for every other address. */
export function shareLinkCode(address: string | null | undefined): string | null {
  const url = webAddress(address);
  if (!url) return null;
  let code: string | null = null;
  if (SHORT_SHARE_LINK_HOSTS.includes(url.host)) code = url.pathname.replace(/^\/+|\/+$/g, '');
  else if (SHARE_LINK_HOSTS.includes(url.host)) code = url.searchParams.get('code');
  return code && /^[\w-]+$/.test(code) ? code : null;
}

/** Where the file of a share link lies; null when nobody says, or when the link names a folder. */
export async function resolveShareLink(code: string): Promise<string | null> {
  for (const host of SHARE_API_HOSTS) {
    const ask = (question: string) =>
      fetch(`https://${host}/${question}?code=${encodeURIComponent(code)}`)
        .then((answer) => answer.json())
        .catch(() => null);
    const file = await ask('getpublinkdownload');
    if (file?.result !== 0 || !file.hosts?.[0] || !file.path) continue;
    const about = await ask('showpublink');
    return about?.metadata?.isfolder ? null : `https://${file.hosts[0]}${file.path}`;
  }
  return null;
}

/** These show a document only in a tab of its own, not in a frame. */
export function isAppleTouchDevice(): boolean {
  const { userAgent, maxTouchPoints } = navigator;
  return /iPad|iPhone|iPod/.test(userAgent) || (userAgent.includes('Macintosh') && maxTouchPoints > 1);
}
