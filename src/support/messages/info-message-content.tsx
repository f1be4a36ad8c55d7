/*
 * Renders what the unread cards and the read history share of an office announcement: its body
 * with an optional picture, and its line of dates. Title, body and direction come from one hook,
 * which asks for a translation from the message's source language into the reader's data language.
 * The labels around them follow the app language instead, so the two can differ on one screen.
 */
import { useAdresseSignee } from '../../core/files/use-signataire';
import { webAddress } from '../../core/text/web-address';
import { dateFormat, intlLocale } from '../../l10n/dates';
import { langueDonnees } from '../../l10n/langue';
import { translateOfficeMessage } from '../../l10n/notices/office-messages';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { RichText } from '../../ui/rich-text-view';
import { Suite } from '../../ui/sequence';
import { type InfoMessage, infoMessageSourceLang } from './info-messages-service';
import { INFO_MESSAGES_TEXTS } from './info-messages-texts';

/** Arabic dates have the digits that each device prefers. */
const localeDe = (lang: string) => (lang === 'ar' || lang === 'ru' ? lang : intlLocale(lang));
const formatEnvoi = dateFormat({ dateStyle: 'medium', timeStyle: 'short' }, localeDe);
export const formatJourDuMessage = dateFormat({ weekday: 'long', day: 'numeric', month: 'long' }, localeDe);
/**
 * The history groups by this text, so it must hold the year: without it December 2024 and December
 * 2025 would share one name.
 */
export const formatMoisDuMessage = dateFormat({ month: 'long', year: 'numeric' }, localeDe);

/** A message in the reader's language, where the office's usual texts have one, and the direction in which it reads. */
export function useMessageTraduit(message: InfoMessage) {
  const langue = langueDonnees(useLangueAppli()); // there are no Spanish ones
  const traduit = translateOfficeMessage(message, infoMessageSourceLang(message), langue);
  // Direction follows the language of the text, not that of the app: a message that stays in
  // Arabic reads right to left in a French app too.
  return { ...traduit, dir: traduit.lang === 'ar' ? 'rtl' : 'ltr' } as const;
}

/** What a message says, below its title. */
export function ContenuDuMessage({ message }: { message: InfoMessage }) {
  const t = INFO_MESSAGES_TEXTS[useLangueAppli()];
  const { body } = useMessageTraduit(message);
  // The hook is called even when imageUrl is null, since hooks must run in the same order on each
  // render. When no address comes out, image is undefined and the link is left out.
  const image = webAddress(useAdresseSignee(message.imageUrl))?.href;
  return (
    <div className="flex flex-col gap-3">
      {image && (
        <a href={image} target="_blank" rel="noopener noreferrer" aria-label={t.image}>
          <img
            src={image}
            alt=""
            loading="lazy"
            className="max-h-96 w-full rounded-control bg-neutral-soft object-contain"
          />
        </a>
      )}
      <RichText text={body} />
    </div>
  );
}

/** "Envoyé le 17 déc. 2025, 18:00 · Lu le …" */
export function DatesDuMessage({ message: { sentAt, readAt } }: { message: InfoMessage }) {
  const langue = useLangueAppli();
  const t = INFO_MESSAGES_TEXTS[langue];
  // A message without a send date shows a dash, while an unread one has no second part at all.
  return (
    <Suite
      className="text-sm text-muted"
      parties={[
        <bdi key="envoi">
          {t.sentOn} {formatEnvoi(sentAt, langue) || '—'}
        </bdi>,
        readAt && (
          <bdi key="lecture">
            {t.readOn} {formatEnvoi(readAt, langue)}
          </bdi>
        ),
      ]}
    />
  );
}
