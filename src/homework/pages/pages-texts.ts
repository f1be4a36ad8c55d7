/*
 * Holds the wording, in five languages, around pages that were photographed but not sent: the
 * question before they are deleted, the notice that they are kept, and the label of a button that
 * goes back to them. Each text sits in a `Record<Langue, …>`, which asks for an entry for each
 * language of that type. The question is keyed by language first, so that a whole entry can be
 * handed to the dialog; the notice is keyed by title and text first, and its reader picks the
 * language for each of the two.
 */
import type { Langue } from '../../l10n/langue';
import { confirmer } from '../../ui/confirm';

/**
 * `confirmerPerte` passes one entry whole, so the three keys must stay the ones that `confirmer`
 * takes.
 */
const PERTE: Record<Langue, { titre: string; texte: string; bouton: string }> = {
  fr: { titre: 'Supprimer ces pages ?', texte: 'Elles ne sont pas encore envoyées.', bouton: 'Supprimer' },
  en: { titre: 'Delete these pages?', texte: 'They have not been sent yet.', bouton: 'Delete' },
  ar: { titre: 'حذف هذه الصفحات؟', texte: 'لم تُرسل بعد.', bouton: 'حذف' },
  ru: { titre: 'Удалить эти страницы?', texte: 'Они ещё не отправлены.', bouton: 'Удалить' },
  es: { titre: '¿Eliminar estas páginas?', texte: 'Aún no se han enviado.', bouton: 'Eliminar' },
};

/** Asks before pages are lost that were photographed and not sent. */
export const confirmerPerte = (langue: Langue) => confirmer(PERTE[langue]);

/** Said without network, as a form is closed whose pages wait. */
export const GARDEES: Record<'titre' | 'texte', Record<Langue, string>> = {
  titre: {
    fr: 'Pages gardées, pas encore envoyées',
    en: 'Pages kept, not sent yet',
    ar: 'الصفحات محفوظة ولم تُرسل بعد',
    ru: 'Страницы сохранены, но ещё не отправлены',
    es: 'Páginas guardadas, aún sin enviar',
  },
  texte: {
    fr: "Elles restent sur cet appareil, même si quelqu'un d'autre s'en sert entre-temps. Dès qu'il y aura du réseau, revenez ici pour les envoyer.",
    en: 'They stay on this device, even if somebody else uses it in the meantime. Once there is a connection, come back here to send them.',
    ar: 'تبقى على هذا الجهاز حتى لو استعمله شخص آخر. عند عودة الإنترنت، ارجع إلى هنا لإرسالها.',
    ru: 'Они останутся на этом устройстве, даже если им воспользуется кто-то другой. Когда появится интернет, вернитесь сюда и отправьте их.',
    es: 'Se quedan en este dispositivo, aunque entretanto lo use otra persona. Cuando haya conexión, vuelve aquí para enviarlas.',
  },
};

/** On the button that opens a form whose pages wait. */
export const REPRENDRE: Record<Langue, string> = {
  fr: 'Pages pas encore envoyées : continuer',
  en: 'Pages not sent yet: continue',
  ar: 'صفحات لم تُرسل بعد: متابعة',
  ru: 'Неотправленные страницы: продолжить',
  es: 'Páginas aún sin enviar: continuar',
};
