/*
 * Holds the wording of the second sign-in step in five languages. The French object gives the
 * shape, the four others are checked against it, and `SECOND_FACTOR_TEXTS` gathers them by
 * language code. `SecondFactor` picks one set for the screen, but takes `aReactiver` out of all of
 * them at once for an alert.
 */
import type { Langue } from '../../l10n/langue';

/**
 * Without `as const` each value has the type `string`, which lets the translations put other words
 * under the same keys. `codeFaux` and `secoursFaux` also work as markers: the form compares the
 * shown error with them to decide whether the field is marked, so no other error should share
 * their wording.
 */
const fr = {
  codeInvite: "Saisissez le code à 6 chiffres affiché par votre application d'authentification.",
  code: 'Code à 6 chiffres',
  codeFaux: 'Code incorrect ou expiré. Saisissez le nouveau.',
  telephonePerdu: "Je n'ai plus ce téléphone",
  secoursInvite: 'Saisissez un de vos codes de récupération. Si vous ne les avez plus, contactez le bureau.',
  secours: 'Code de récupération',
  secoursFaux: "Ce code n'est pas reconnu ou a déjà servi.",
  aReactiver:
    'La double authentification est désactivée et vos autres appareils sont déconnectés. Activez-la de nouveau dans « Mon profil ».',
};
/**
 * A new text starts in `fr`; the other objects then fail to compile until they have it too. A
 * misspelt or surplus key in one of them is refused as well.
 */
type Textes = typeof fr;

const en: Textes = {
  codeInvite: 'Enter the 6-digit code shown by your authenticator app.',
  code: '6-digit code',
  codeFaux: 'Wrong or expired code. Enter the new one.',
  telephonePerdu: 'I no longer have this phone',
  secoursInvite: 'Enter one of your recovery codes. If you no longer have them, contact the office.',
  secours: 'Recovery code',
  secoursFaux: "This code isn't recognised or has been used.",
  aReactiver: 'Two-factor sign-in is off and your other devices are signed out. Turn it on again in "My profile".',
};

const ar: Textes = {
  codeInvite: 'أدخل الرمز المكوّن من 6 أرقام الظاهر في تطبيق المصادقة.',
  code: 'الرمز المكوّن من 6 أرقام',
  codeFaux: 'الرمز غير صحيح أو انتهت صلاحيته. أدخل الرمز الجديد.',
  telephonePerdu: 'لم يعد هذا الهاتف معي',
  secoursInvite: 'أدخل أحد رموز الاسترداد. إن لم تعد لديك، فاتصل بالإدارة.',
  secours: 'رمز الاسترداد',
  secoursFaux: 'هذا الرمز غير معروف أو سبق استعماله.',
  aReactiver: 'أُوقف التحقق بخطوتين وسُجّل الخروج من أجهزتك الأخرى. فعّله من جديد في «ملفي الشخصي».',
};

const ru: Textes = {
  codeInvite: 'Введите 6-значный код из приложения для проверки входа.',
  code: '6-значный код',
  codeFaux: 'Код неверен или устарел. Введите новый.',
  telephonePerdu: 'У меня больше нет этого телефона',
  secoursInvite: 'Введите один из кодов восстановления. Если их больше нет, обратитесь в офис.',
  secours: 'Код восстановления',
  secoursFaux: 'Код не распознан или уже использован.',
  aReactiver:
    'Двухфакторная защита отключена, на других устройствах выполнен выход. Включите её снова в разделе «Мой профиль».',
};

const es: Textes = {
  codeInvite: 'Escribe el código de 6 cifras que muestra tu aplicación de autenticación.',
  code: 'Código de 6 cifras',
  codeFaux: 'Código incorrecto o caducado. Escribe el nuevo.',
  telephonePerdu: 'Ya no tengo ese teléfono',
  secoursInvite: 'Escribe uno de tus códigos de recuperación. Si ya no los tienes, contacta con la secretaría.',
  secours: 'Código de recuperación',
  secoursFaux: 'Este código no se reconoce o ya se ha usado.',
  aReactiver:
    'La doble autenticación está desactivada y se ha cerrado la sesión en tus otros dispositivos. Actívala de nuevo en «Mi perfil».',
};

/**
 * `Record<Langue, …>` demands an entry for each language, so a lookup by `Langue` needs no
 * fallback. The keys are kept as they are when `A_REACTIVER` is built from this object.
 */
export const SECOND_FACTOR_TEXTS: Record<Langue, Textes> = { fr, en, ar, ru, es };
