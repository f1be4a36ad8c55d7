import { afficherAlerte } from '../core/alerts';
import type { Langue } from '../l10n/langue';
import { useLangueAppli } from '../l10n/shell/langue-appli';
import { Message } from './message';

const SANS_PLACE: Record<Langue, string> = {
  fr: "Il n'y a plus de place sur cet appareil\u00a0: envoyez ce que vous avez commencé avant de quitter l'application, sinon ce sera perdu.",
  en: 'This device has no room left: send what you have begun before you leave the app, or it will be lost.',
  ar: 'لم تعد هناك مساحة على هذا الجهاز: أرسل ما بدأته قبل مغادرة التطبيق، وإلا ضاع.',
  ru: 'На этом устройстве не осталось места: отправьте начатое, прежде чем закрыть приложение, иначе оно пропадёт.',
  es: 'No queda espacio en este dispositivo: envía lo que has empezado antes de salir de la aplicación o se perderá.',
};

/** Beside what the device could not keep, for as long as that is so. */
export function SansPlace() {
  return (
    <Message ton="amber" nouveau>
      {SANS_PLACE[useLangueAppli()]}
    </Message>
  );
}

let dit = false;

/** Where there is no place to say it: once, since every letter that is typed would say it again. */
export function direSansPlace(): void {
  if (!dit) afficherAlerte(SANS_PLACE);
  dit = true;
}
