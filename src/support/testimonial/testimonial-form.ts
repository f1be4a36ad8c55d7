import type { TestimonialText } from './testimonial-service';

export const COURT_MAX = 80;
export const TEMOIGNAGE_MAX = 600;
const TEMOIGNAGE_MIN = 20;

type Champs = Pick<TestimonialText, 'authorName' | 'quote' | 'consent'>;

/** What keeps a testimonial from being sent: the first reason, and the fields that it speaks of. */
export function probleme({ authorName, quote, consent }: Champs) {
  const vides = (['authorName', 'quote'] as const).filter((champ) => !{ authorName, quote }[champ].trim());
  if (vides.length > 0) return { texte: 'required', champs: vides } as const;
  if (quote.trim().length < TEMOIGNAGE_MIN) return { texte: 'minQuote', champs: ['quote'] } as const;
  return consent ? null : ({ texte: 'consentRequired', champs: ['consent'] } as const);
}
