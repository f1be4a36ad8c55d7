/*
 * Holds the wording of the account pages in five languages, as one flat object per language with
 * the same keys. The French object is written first, and the type inferred from it is what the
 * other four are checked against. A reader takes the object of the current language from the
 * exported record and then a key; the password card picks that key at run time from a failed check
 * or a refusal code. Entries are plain strings except one, a function that sets the current value
 * into its sentence.
 */
import type { Langue } from '../../l10n/langue';

/**
 * Left without a type annotation, since Textes is derived from it. Its strings widen to string,
 * which leaves the other languages free to use other words under the same keys.
 */
const fr = {
  managedByOffice: 'Géré par le bureau',
  activeAccount: 'Compte actif',
  tabProfile: 'Profil',
  tabSecurity: 'Sécurité',
  tabNotifications: 'Notifications',
  notSet: 'Non défini',
  zoomHintStudent:
    'Cette adresse est utilisée pour tes invitations Zoom. Si tu la modifies, le bureau est prévenu automatiquement afin que ton professeur le sache avant ton prochain cours.',
  zoomHintOther:
    'Cette adresse est utilisée pour les invitations Zoom. Pour la modifier, contacte le bureau via la page Support.',
  languageTitle: 'Langue du compte',
  languageHint: "Choisissez la langue d'affichage de l'interface. Le changement est enregistré immédiatement.",
  pwdTooShort: 'Mot de passe trop court (8 min)',
  pwdMismatch: 'Les mots de passe ne correspondent pas',
  pwdTooLong: 'Mot de passe trop long (72 caractères au maximum, moins avec des accents ou de l’arabe)',
  pwdWeak: 'Trop facile à deviner : plus long, avec majuscules, chiffres et signes.',
  pwdSame: "C'est déjà votre mot de passe. Choisissez-en un autre.",
  pwdSignInAgain: 'Par sécurité, déconnectez-vous et reconnectez-vous, puis changez le mot de passe.',
  // Takes the value that is stored now: '0700' gives "Modifié entre-temps : 0700. Enregistrez
  // encore une fois…". The second save it speaks of goes through only when it starts from the row
  // that saveProfile handed back with its refusal.
  changed: (maintenant: string) =>
    `Modifié entre-temps : ${maintenant}. Enregistrez encore une fois pour garder votre saisie.`,
};
/**
 * A key added to fr makes the other four objects fail to compile until they have it too.
 */
type Textes = typeof fr;

/**
 * The annotation refuses a missing key as well as an extra one. The limits 8 and 72 are written
 * out in the sentences of each language, so a change of LE_MOINS or LE_PLUS_OCTETS in the password
 * card means changing these texts too.
 */
const en: Textes = {
  managedByOffice: 'Managed by the office',
  activeAccount: 'Active account',
  tabProfile: 'Profile',
  tabSecurity: 'Security',
  tabNotifications: 'Notifications',
  notSet: 'Not set',
  zoomHintStudent:
    'This address is used for your Zoom invitations. If you change it, the office is told automatically, so that your teacher knows before your next lesson.',
  zoomHintOther: 'This address is used for Zoom invitations. To change it, contact the office on the Support page.',
  languageTitle: 'Account language',
  languageHint: 'Choose the language of the interface. The change is saved at once.',
  pwdTooShort: 'Password too short (at least 8 characters)',
  pwdMismatch: 'The passwords do not match',
  pwdTooLong: 'Password too long (72 characters at most, fewer with accents or Arabic)',
  pwdWeak: 'Too easy to guess: longer, with capitals, digits and symbols.',
  pwdSame: 'This is already your password. Choose another one.',
  pwdSignInAgain: 'For security, sign out and sign in again, then change the password.',
  // The parameter gets its type from Textes, so it needs none here and may have another name than
  // in fr.
  changed: (now) => `Changed in the meantime: ${now}. Save once more to keep what you typed.`,
};

/**
 * The password limit is counted in UTF-8 bytes and an Arabic letter takes two, hence "fewer in
 * Arabic" beside the 72.
 */
const ar: Textes = {
  managedByOffice: 'تديره الإدارة',
  activeAccount: 'حساب نشط',
  tabProfile: 'الملف الشخصي',
  tabSecurity: 'الأمان',
  tabNotifications: 'الإشعارات',
  notSet: 'غير محدّد',
  zoomHintStudent: 'يُستخدم هذا العنوان لدعواتك على Zoom. إذا غيّرته، تُبلَّغ الإدارة تلقائيًا ليعرف أستاذك قبل درسك القادم.',
  zoomHintOther: 'يُستخدم هذا العنوان لدعوات Zoom. لتغييره، اتصل بالإدارة عبر صفحة الدعم.',
  languageTitle: 'لغة الحساب',
  languageHint: 'اختر لغة عرض الواجهة. يُحفظ التغيير فورًا.',
  pwdTooShort: 'كلمة المرور قصيرة جدًا (8 أحرف على الأقل)',
  pwdMismatch: 'كلمتا المرور غير متطابقتين',
  pwdTooLong: 'كلمة المرور طويلة جدًا (72 حرفًا على الأكثر، وأقل بالعربية)',
  pwdWeak: 'سهلة التخمين: اجعلها أطول، بأحرف كبيرة وأرقام ورموز.',
  pwdSame: 'هذه كلمة مرورك الحالية. اختر غيرها.',
  pwdSignInAgain: 'لأمانك، سجّل الخروج ثم الدخول من جديد، وبعدها غيّر كلمة المرور.',
  // A phone number or a Latin address lands inside a right-to-left sentence; its place on screen
  // follows the browser's rules for mixed directions.
  changed: (now) => `تغيّر في هذه الأثناء: ${now}. احفظ مرة أخرى للإبقاء على ما كتبته.`,
};

/**
 * A Cyrillic letter takes two bytes, so 36 of them fill the 72. Digits take one: 30 letters and 12
 * digits also come to exactly 72.
 */
const ru: Textes = {
  managedByOffice: 'Ведёт офис',
  activeAccount: 'Активный аккаунт',
  tabProfile: 'Профиль',
  tabSecurity: 'Безопасность',
  tabNotifications: 'Уведомления',
  notSet: 'Не указано',
  zoomHintStudent:
    'Этот адрес используется для приглашений Zoom. Если вы его измените, офис узнает об этом автоматически и предупредит преподавателя до следующего урока.',
  zoomHintOther:
    'Этот адрес используется для приглашений Zoom. Чтобы изменить его, напишите в офис на странице «Поддержка».',
  languageTitle: 'Язык аккаунта',
  languageHint: 'Выберите язык интерфейса. Изменение сохраняется сразу.',
  pwdTooShort: 'Слишком короткий пароль (не менее 8 символов)',
  pwdMismatch: 'Пароли не совпадают',
  pwdTooLong: 'Слишком длинный пароль (не более 72 символов, кириллицей — 36)',
  pwdWeak: 'Слишком легко угадать: длиннее, с заглавными буквами, цифрами и знаками.',
  pwdSame: 'Это ваш нынешний пароль. Выберите другой.',
  pwdSignInAgain: 'Для безопасности выйдите и войдите снова, затем смените пароль.',
  // An empty value would leave a colon followed by a bare full stop, so an emptied field needs a
  // word passed in for it.
  changed: (now) => `Тем временем изменено: ${now}. Сохраните ещё раз, чтобы оставить то, что вы ввели.`,
};

/**
 * Spanish belongs to Langue but not to LangueDonnees: the labels in file-number.ts have no entry
 * for it.
 */
const es: Textes = {
  managedByOffice: 'Gestionado por la secretaría',
  activeAccount: 'Cuenta activa',
  tabProfile: 'Perfil',
  tabSecurity: 'Seguridad',
  tabNotifications: 'Notificaciones',
  notSet: 'Sin definir',
  zoomHintStudent:
    'Esta dirección se usa para tus invitaciones de Zoom. Si la cambias, la secretaría recibe un aviso automático para que tu profesor lo sepa antes de tu próxima clase.',
  zoomHintOther:
    'Esta dirección se usa para las invitaciones de Zoom. Para cambiarla, contacta con la secretaría en la página Soporte.',
  languageTitle: 'Idioma de la cuenta',
  languageHint: 'Elige el idioma de la interfaz. El cambio se guarda al momento.',
  pwdTooShort: 'Contraseña demasiado corta (mínimo 8 caracteres)',
  pwdMismatch: 'Las contraseñas no coinciden',
  pwdTooLong: 'Contraseña demasiado larga (72 caracteres como máximo, menos con acentos)',
  pwdWeak: 'Demasiado fácil de adivinar: más larga, con mayúsculas, cifras y signos.',
  pwdSame: 'Ya es tu contraseña. Elige otra.',
  pwdSignInAgain: 'Por seguridad, cierra la sesión, vuelve a entrar y cambia la contraseña.',
  changed: (now) => `Ha cambiado entretanto: ${now}. Guarda otra vez para conservar lo que has escrito.`,
};

/**
 * Being a Record over Langue, it must have an entry for each language, so a lookup needs no
 * fallback; a language added to Langue fails to compile here first.
 */
export const PROFILE_TEXTS: Record<Langue, Textes> = { fr, en, ar, ru, es };
