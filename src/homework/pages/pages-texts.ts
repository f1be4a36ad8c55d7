import type { Langue } from '../../l10n/langue';
import { confirmer } from '../../ui/confirm';

const PERTE: Record<Langue, { titre: string; texte: string; bouton: string }> = {
  fr: {
    titre: 'Fermer sans envoyer ?',
    texte: 'Les pages ajoutées ne seront pas gardées.',
    bouton: 'Fermer sans envoyer',
  },
  en: {
    titre: 'Close without sending?',
    texte: 'The pages you added will not be kept.',
    bouton: 'Close without sending',
  },
  ar: { titre: 'الإغلاق دون إرسال؟', texte: 'لن تُحفظ الصفحات التي أضفتها.', bouton: 'الإغلاق دون إرسال' },
  ru: {
    titre: 'Закрыть без отправки?',
    texte: 'Добавленные страницы не сохранятся.',
    bouton: 'Закрыть без отправки',
  },
  es: {
    titre: '¿Cerrar sin enviar?',
    texte: 'Las páginas añadidas no se guardarán.',
    bouton: 'Cerrar sin enviar',
  },
};

/** Asks before pages are lost that were photographed and not sent. */
export function confirmerPerte(langue: Langue): Promise<boolean> {
  return confirmer(PERTE[langue]);
}

/** Without network, pages aren't lost when their form is closed. */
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
