/*
 * Gives the wording for attaching files to a support message, with the limits built from the
 * constants that the code enforces, so that the two can't drift apart.
 */
import { formatTaille } from '../../core/files/file-size';
import { type Langue, textPicker } from '../../l10n/langue';
import { MAX_FICHIERS_MESSAGE } from './attachments';
import { TAILLE_MAX_PDF } from './send-attachment';

/**
 * Computed once at loading and shared by all languages.
 */
const PDF = formatTaille(TAILLE_MAX_PDF);

const fr = {
  joindre: 'Joindre',
  envoi: 'Envoi…',
  retirer: 'Retirer',
  trop: (max: number) => `${max} fichiers maximum par message.`,
  aide: `Photos ou PDF · ${MAX_FICHIERS_MESSAGE} fichiers max · PDF ≤ ${PDF} · images compressées automatiquement`,
};

const en: typeof fr = {
  joindre: 'Attach',
  envoi: 'Uploading…',
  retirer: 'Remove',
  trop: (max) => `${max} files per message at most.`,
  aide: `Photos or PDF · up to ${MAX_FICHIERS_MESSAGE} files · PDF ≤ ${PDF} · images compressed automatically`,
};

const ar: typeof fr = {
  joindre: 'إرفاق',
  envoi: 'جارٍ الرفع…',
  retirer: 'إزالة',
  trop: (max) => `${max} ملفات كحد أقصى في الرسالة.`,
  aide: `صور أو PDF · حتى ${MAX_FICHIERS_MESSAGE} ملفات · حجم PDF لا يتجاوز \u2068${PDF}\u2069 · تُضغط الصور تلقائيًا`,
};

/** The centre has Spanish readers read French here, and Russian ones English. */
export const attachmentTexts = (lang: Langue) => textPicker({ fr, en, ar, ru: en }, lang);
