import { retourDuNavigateur } from './browser-back';

/** The facilities of the phone that the app uses. A browser has only a way back. */
export interface Telephone {
  notifications: NotificationsLocales | null;
  push: MessagesPush | null;
  retour: ToucheRetour | null;
  visionneuse: Visionneuse | null;
}

export interface Visionneuse {
  /** Shows a file over the app: the user may keep or print it there. A second one would take its place. */
  ouvrir(fichier: File): Promise<void>;
}

export interface ToucheRetour {
  /** At each press `revenir` takes a step back in the app. Where it says that there is none, the user leaves the app. */
  surTouche(revenir: () => boolean): void;
}

export interface NotificationsLocales {
  /** Reads the permission to show notifications, and asks for it when it isn't given. */
  autorisees(): Promise<boolean>;
  programmer(notification: { id: number; title: string; body: string; extra: { lien: string } }): Promise<void>;
  surAppui(entendre: (extra: unknown) => void): void;
  /** Takes all that the app has shown out of the phone's list, push messages too. */
  effacer(): Promise<void>;
}

export interface MessagesPush {
  autorises(): Promise<boolean>;
  /** The token comes later, through `surJeton`. */
  enregistrer(): Promise<void>;
  /** Ends the token and its messages; `enregistrer` brings a new one. */
  annuler(): Promise<void>;
  surJeton(entendre: (jeton: unknown) => void): void;
  surErreur(entendre: () => void): void;
  surMessage(entendre: (message: { title?: string; body?: string; data?: unknown }) => void): void;
  surAppui(entendre: (data: unknown) => void): void;
}

const NAVIGATEUR: Telephone = { notifications: null, push: null, retour: retourDuNavigateur, visionneuse: null };

let telephone: Promise<Telephone> | null = null;

/** The phone this app runs on; its plugins load only there. */
export function leTelephone(): Promise<Telephone> {
  telephone ??= surTelephone()
    ? import('./native-phone').then(
        (m) => m.telephoneNatif(),
        () => NAVIGATEUR,
      )
    : Promise.resolve(NAVIGATEUR);
  return telephone;
}

/** In the phone's package, and not in a browser. */
export function surTelephone(): boolean {
  const pont = (window as { Capacitor?: { isNativePlatform?: () => boolean } }).Capacitor;
  return pont?.isNativePlatform?.() === true;
}
