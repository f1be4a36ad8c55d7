import { webAddress } from '../text/web-address';
import { askSite } from './ask-site';
import { type Failure, siteFailure } from './failure';

export type SitePage = { success: true; url: string } | Failure;

/**
 * Asks the site for the address of a page outside the app on which the user goes on, such as a payment's. What is said
 * where the site gives no reason, or no address, may be told apart.
 */
export async function askForPage(
  path: `/api/${string}`,
  body: object,
  sansRaison?: string,
  sansAdresse = sansRaison,
): Promise<SitePage> {
  const reponse = await askSite('POST', path, body);
  const { url, error } = reponse.answer;
  if (reponse.ok && !error && typeof url === 'string' && webAddress(url)) return { success: true, url };
  const repli = reponse.ok ? sansAdresse : sansRaison;
  return siteFailure(reponse, repli ?? `HTTP ${reponse.status}`);
}
