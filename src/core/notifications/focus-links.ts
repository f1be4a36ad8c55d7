export type Metadata = Record<string, unknown>;
type FocusId = string | number | null | undefined;

const given = (value: unknown) => value !== null && value !== undefined && value !== '';

/** An in-app path that also names the thing to show there. */
export function withFocus(path: string, focusId: FocusId, params: Record<string, unknown> = {}): string {
  const query = Object.entries({ focus: focusId, ...params })
    .filter(([, value]) => given(value))
    .map(([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(String(value))}`);
  if (query.length === 0) return path;
  return path + (path.includes('?') ? '&' : '?') + query.join('&');
}

export function withFocusMeta(metadata: Metadata | null | undefined, focusId: FocusId, kind?: string | null): Metadata {
  return {
    ...metadata,
    ...(given(focusId) && { focus_id: String(focusId) }),
    ...(kind && { focus_kind: kind }),
  };
}

/** The link that a notification opens: its own, completed by the target that its metadata names. */
export function lienCibleDeNotification(
  link: string | null | undefined,
  metadata: Metadata | null | undefined,
): string | null {
  if (!link || /[?&]focus=/.test(link)) return link ?? null;
  const cible = metadata?.focus_id || metadata?.attendance_alert;
  return cible ? withFocus(link, String(cible)) : link;
}

/** The in-app path of a link, without scheme, host and language segment. */
export function stripNotifLocale(link: string): string {
  const path = link.replace(/^https?:\/\/[^/?#]*/i, '');
  return rooted(rooted(path).replace(/^\/(fr|en|ar|ru|es)(?=[/?]|$)/, ''));
}

function rooted(path: string): string {
  return path.startsWith('/') ? path : `/${path}`;
}

/** The path that a tapped link leads to inside the app; null for one that would lead out of it. */
export function cheminDeLien(link: string | null | undefined): string | null {
  if (!link) return null;
  const path = stripNotifLocale(link);
  // Web views read "/\evil", and "/", a tab, "/evil", as another host too.
  return /^\/[\t\r\n]*[/\\]/.test(path) ? null : path;
}

// --- No screen calls these yet

export const NOTIF_LOCALES = ['fr', 'en', 'ar', 'ru', 'es'];

/** The path under a language prefix, as the web site has it. */
export function localizeNotifLink(
  link: string | null | undefined,
  lang: string,
  fallback = '/my-notifications',
): string {
  const path = stripNotifLocale((link || fallback).trim() || fallback);
  return `/${NOTIF_LOCALES.includes(lang) ? lang : 'fr'}${path === '/' ? '' : path}`;
}
