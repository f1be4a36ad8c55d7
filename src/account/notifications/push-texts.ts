/*
 * Holds the wording of the card that turns push notifications on or off for one device, in five
 * languages. It covers the states the card can be in: browser without support, permission refused,
 * off and on, as well as the messages after an action. The French object sets the shape and the
 * others are checked against it. All entries are plain strings except `sent`, a function that
 * builds its sentence from the number of devices reached, because languages count differently.
 */
import type { Langue } from '../../l10n/langue';

/**
 * Three similar groups must not be mixed up: `on` and `off` describe the present state, `enable`
 * and `disable` label the button, and `enabled` and `disabled` report what has just been done.
 * `testBody` is shown by the notification itself, not on the card.
 */
const fr = {
  unsupportedTitle: 'Notifications push non supportées',
  unsupportedBody:
    'Ce navigateur ne supporte pas les notifications push. Utilisez Chrome, Firefox, Edge ou Safari récents.',
  iphoneHint:
    "Sur iPhone / iPad : ajoutez d'abord l'application à l'écran d'accueil (Partager → « Sur l'écran d'accueil »), puis ouvrez-la depuis cette icône pour activer les notifications.",
  deniedTitle: 'Notifications bloquées',
  deniedBody:
    "Vous avez refusé les notifications. Pour les activer : paramètres du navigateur (icône cadenas dans la barre d'adresse → Notifications → Autoriser), puis rechargez la page.",
  title: 'Notifications sur cet appareil',
  on: "Activées sur cet appareil : vous serez averti même quand l'application est fermée.",
  off: 'Recevez sur ce téléphone, cette tablette ou cet ordinateur toute modification de votre planning, chaque report, absence, nouvel élève ou nouveau cours.',
  enable: 'Activer',
  disable: 'Désactiver',
  test: 'Tester',
  testTitle: 'Envoyer une notification de test',
  enabled: "Notifications activées ! Vous recevrez des alertes même hors de l'application.",
  disabled: 'Notifications désactivées sur cet appareil.',
  // The parameter needs its type here, since `Textes` is derived from this object. French uses the
  // plural from 2 upwards, hence `n > 1`: 0 and 1 give "appareil", 2 gives "appareils".
  sent: (n: number) => `✓ Notification de test envoyée (${n} appareil${n > 1 ? 's' : ''}). Regardez votre écran !`,
  testBody: 'Si vous voyez ce message, les notifications fonctionnent.',
};
/**
 * Here `sent` is typed as a function from a number to a string, so a translation that supplies a
 * fixed sentence instead does not compile.
 */
type Textes = typeof fr;

/**
 * The browser menu path in `deniedBody` is spelled out as text in each language, so a change to
 * the instructions means editing all five.
 */
const en: Textes = {
  unsupportedTitle: 'Push notifications not supported',
  unsupportedBody: 'This browser does not support push notifications. Use a recent Chrome, Firefox, Edge or Safari.',
  iphoneHint:
    'On iPhone / iPad: first add the app to the home screen (Share → "Add to Home Screen"), then open it from that icon to turn notifications on.',
  deniedTitle: 'Notifications blocked',
  deniedBody:
    'You have refused notifications. To allow them: browser settings (padlock icon in the address bar → Notifications → Allow), then reload the page.',
  title: 'Notifications on this device',
  on: 'On for this device: you will be told even when the app is closed.',
  off: 'Receive on this phone, tablet or computer every change to your schedule, each postponement, absence, new student or new lesson.',
  enable: 'Turn on',
  disable: 'Turn off',
  test: 'Test',
  testTitle: 'Send a test notification',
  enabled: 'Notifications are on! You will receive alerts outside the app too.',
  disabled: 'Notifications are off on this device.',
  // `n` has no annotation because `Textes` supplies its type. One device gives "(1 device)", two
  // give "(2 devices)".
  sent: (n) => `✓ Test notification sent (${n} device${n > 1 ? 's' : ''}). Look at your screen!`,
  testBody: 'If you see this message, notifications work.',
};

/**
 * The arrows point left, since the menu path is read from right to left; copying an arrow from
 * another language would reverse the order of the steps.
 */
const ar: Textes = {
  unsupportedTitle: 'الإشعارات الفورية غير مدعومة',
  unsupportedBody: 'هذا المتصفح لا يدعم الإشعارات الفورية. استخدم إصدارًا حديثًا من Chrome أو Firefox أو Edge أو Safari.',
  iphoneHint:
    'على iPhone / iPad: أضف التطبيق أولًا إلى الشاشة الرئيسية (مشاركة ← «إضافة إلى الشاشة الرئيسية»)، ثم افتحه من تلك الأيقونة لتفعيل الإشعارات.',
  deniedTitle: 'الإشعارات محظورة',
  deniedBody:
    'لقد رفضت الإشعارات. لتفعيلها: إعدادات المتصفح (أيقونة القفل في شريط العنوان ← الإشعارات ← السماح)، ثم أعد تحميل الصفحة.',
  title: 'الإشعارات على هذا الجهاز',
  on: 'مفعّلة على هذا الجهاز: ستصلك التنبيهات حتى والتطبيق مغلق.',
  off: 'استقبل على هذا الهاتف أو الجهاز كل تعديل في جدولك، وكل تأجيل أو غياب أو طالب جديد أو درس جديد.',
  enable: 'تفعيل',
  disable: 'إيقاف',
  test: 'تجربة',
  testTitle: 'إرسال إشعار تجريبي',
  enabled: 'فُعّلت الإشعارات! ستصلك التنبيهات حتى خارج التطبيق.',
  disabled: 'أُوقفت الإشعارات على هذا الجهاز.',
  // The count stands after a label, "number of devices:", so the noun stays the same for any
  // number. Arabic has separate forms for one, two and several, which the `n > 1` test could not
  // choose between.
  sent: (n) => `✓ أُرسل إشعار تجريبي (عدد الأجهزة: ${n}). انظر إلى شاشتك!`,
  testBody: 'إذا رأيت هذه الرسالة فالإشعارات تعمل.',
};

/**
 * The home screen hint nests one pair of quotation marks inside another, « » around „ “, because
 * the menu entry itself contains a quoted word.
 */
const ru: Textes = {
  unsupportedTitle: 'Push-уведомления не поддерживаются',
  unsupportedBody:
    'Этот браузер не поддерживает push-уведомления. Используйте свежий Chrome, Firefox, Edge или Safari.',
  iphoneHint:
    'На iPhone / iPad: сначала добавьте приложение на экран «Домой» (Поделиться → «На экран „Домой“»), затем откройте его с этого значка, чтобы включить уведомления.',
  deniedTitle: 'Уведомления заблокированы',
  deniedBody:
    'Вы запретили уведомления. Чтобы включить их: настройки браузера (замок в адресной строке → Уведомления → Разрешить), затем обновите страницу.',
  title: 'Уведомления на этом устройстве',
  on: 'Включены на этом устройстве: вы узнаете обо всём, даже когда приложение закрыто.',
  off: 'Получайте на этот телефон, планшет или компьютер все изменения расписания, переносы, отсутствия, новых учеников и новые уроки.',
  enable: 'Включить',
  disable: 'Отключить',
  test: 'Проверить',
  testTitle: 'Отправить пробное уведомление',
  enabled: 'Уведомления включены! Они будут приходить и вне приложения.',
  disabled: 'Уведомления на этом устройстве отключены.',
  // Russian changes the noun after 1, 2 and 5, so the sentence puts the genitive plural first and
  // the number after it: "устройств: 1" and "устройств: 5" both read correctly.
  sent: (n) => `✓ Пробное уведомление отправлено (устройств: ${n}). Посмотрите на экран!`,
  testBody: 'Если вы видите это сообщение, уведомления работают.',
};

/**
 * Speaks to the reader as "tú", while the French and Russian texts of this card use the formal
 * form.
 */
const es: Textes = {
  unsupportedTitle: 'Notificaciones push no compatibles',
  unsupportedBody:
    'Este navegador no admite notificaciones push. Usa una versión reciente de Chrome, Firefox, Edge o Safari.',
  iphoneHint:
    'En iPhone / iPad: añade primero la aplicación a la pantalla de inicio (Compartir → «Añadir a pantalla de inicio») y ábrela desde ese icono para activar las notificaciones.',
  deniedTitle: 'Notificaciones bloqueadas',
  deniedBody:
    'Has rechazado las notificaciones. Para activarlas: ajustes del navegador (candado en la barra de direcciones → Notificaciones → Permitir) y recarga la página.',
  title: 'Notificaciones en este dispositivo',
  on: 'Activadas en este dispositivo: recibirás avisos incluso con la aplicación cerrada.',
  off: 'Recibe en este teléfono, tableta u ordenador cualquier cambio de tu horario, cada aplazamiento, ausencia, alumno nuevo o clase nueva.',
  enable: 'Activar',
  disable: 'Desactivar',
  test: 'Probar',
  testTitle: 'Enviar una notificación de prueba',
  enabled: '¡Notificaciones activadas! Recibirás avisos también fuera de la aplicación.',
  disabled: 'Notificaciones desactivadas en este dispositivo.',
  // The plural only adds an "s", so the French test serves here too: 1 gives "dispositivo", 3
  // gives "dispositivos".
  sent: (n) => `✓ Notificación de prueba enviada (${n} dispositivo${n > 1 ? 's' : ''}). ¡Mira tu pantalla!`,
  testBody: 'Si ves este mensaje, las notificaciones funcionan.',
};

/**
 * Indexed by the app's language without a fallback, which is sound as long as the `Record` type
 * forces an entry for each one.
 */
export const PUSH_TEXTS: Record<Langue, Textes> = { fr, en, ar, ru, es };
