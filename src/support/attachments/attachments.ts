/** A file of a support message, as it is stored with it. */
export interface SupportAttachment {
  /** Where the file lies; shown through `useSignataire`. */
  url: string;
  name: string;
  type: string;
  size: number;
}

export const MAX_FICHIERS_MESSAGE = 4;

/** What is stored as the files of a message. */
export function normalizeAttachments(stored: unknown): SupportAttachment[] {
  if (!Array.isArray(stored)) return [];
  return (stored as (Partial<SupportAttachment> | null)[]).flatMap((file) => {
    if (typeof file?.url !== 'string' || !file.url) return [];
    const { url, name, type, size } = file;
    return { url, name: String(name || 'fichier'), type: String(type ?? ''), size: Number(size) || 0 };
  });
}
