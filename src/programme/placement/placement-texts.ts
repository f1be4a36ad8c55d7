/*
 * Holds the wording of the placement test, from the empty page through the hand-in form to the
 * booking of a new lesson time, in five languages. The French texts define the set of keys, and
 * the other languages are checked against it by the compiler. Sentences with a number or a name
 * are functions, since plural forms and word order differ between languages. Components pick one
 * dictionary by the app's language and read their texts from it.
 */
import { compterAr, compterRu, s } from '../../l10n/counts';
import { isoler } from '../../l10n/direction';
import type { Langue } from '../../l10n/langue';

/**
 * A new text starts here: the type below then demands it of the other languages. A key that is
 * added to a translation alone is refused, too.
 */
const fr = {
  title: "Mon test d'évaluation",
  subtitle: 'Téléchargez, remplissez et envoyez votre test — aucune session requise',
  none: "Aucun test d'évaluation ne vous est demandé",
  noneWhy:
    "Cette rubrique n'apparaît que si une évaluation de niveau a été demandée lors de votre inscription. Si vous pensez que c'est une erreur, écrivez au bureau depuis le support.",

  released: 'Votre créneau a été libéré',
  releasedChoose:
    "Votre inscription reste valable : choisissez maintenant votre nouveau créneau chez votre professeur — ou le même s'il est encore libre.",
  releasedSendFirst:
    "Nous n'avons pas reçu votre test dans les délais. Votre inscription reste valable : envoyez votre test ci-dessous, puis choisissez un nouveau créneau (ou le même s'il est encore libre).",
  chooseSlot: 'Choisir mon créneau',
  reclaimed: "Nouveau créneau réservé — le bureau confirme votre session après l'évaluation de votre test.",

  sentTitle: 'Test envoyé — en attente de traitement',
  // The number is the test's filesCount: right after a hand-in that of the files just sent, later
  // the one the site gives, or 0 if it gives none. With 3 it reads "3 fichiers".
  sentText: (files: number) =>
    `Le bureau a bien reçu votre test (${files} fichier${s(files)}). Votre niveau sera déterminé puis vous sera communiqué par e-mail. Aucune action de votre part.`,
  sentOn: 'Envoyé le',

  handInTitle: "Votre examen d'évaluation",
  handInText:
    "Effectuez votre examen d'évaluation, puis envoyez-le ici (photos ou PDF). Il sera automatiquement transmis au bureau, qui déterminera votre niveau.",
  unpaid:
    "Votre paiement n'a pas encore été confirmé. Vous pouvez déjà préparer votre examen : il sera traité dès la réception de votre règlement.",
  steps: [
    'Téléchargez le test ci-dessous.',
    'Imprimez-le, puis remplissez-le à la main.',
    'Photographiez ou scannez chaque page.',
    'Importez les fichiers ici et envoyez-les au bureau.',
  ],
  download: 'Télécharger le test',
  toPrint: 'à imprimer',
  notReady: "Le test n'est pas encore disponible au téléchargement. Demandez-le au bureau depuis le support.",
  files: 'Photos ou fichiers de votre examen',
  // The limit is passed in and not written out, so the sentence follows the form's constant: with
  // 20 it ends in "jusqu'à 20 fichiers".
  filesHint: (max: number) => `Ajoutez vos pages une par une ou toutes à la fois — jusqu'à ${max} fichiers.`,
  // The bracketed endings serve one file and several alike. The form shows this line only from one
  // file on.
  filesReady: (n: number) => `${n} fichier(s) prêt(s)`,
  filesFull: 'Maximum atteint. Retirez un fichier pour en ajouter un autre.',
  message: 'Message (facultatif)',
  send: 'Envoyer mon examen au bureau',
  noFile: 'Ajoutez au moins une photo ou un fichier de votre examen.',
  // The file name may be written in another direction than the sentence, so it is isolated; the
  // quotation marks stay outside and belong to the sentence. The form may add a reason on the next
  // line, so this has to be a complete sentence.
  fileFailed: (name: string) => `Échec de l'envoi de « ${isoler(name, 'fr')} ».`,
  sendFailed: 'Envoi impossible. Réessayez ou contactez le bureau.',
  handedIn: 'Votre examen a été transmis au bureau ✅',

  // Takes a string, while the teacher's name in an offer can be null: the caller has to deal with
  // that first. The wording relies on free times being drawn in green, here and in the texts about
  // the former time.
  planning: (teacher: string) => `Planning de ${isoler(teacher, 'fr')} — seuls les créneaux verts sont libres.`,
  nothingToChoose: 'Aucun créneau à choisir pour le moment.',
  formerSlot: 'Ton ancien créneau',
  formerSlotFree: "Il a été libéré ; tu peux le reprendre s'il est encore vert, ou en choisir un autre.",
  // The second argument is the plural ending, as "créneau" takes an x: 2 gives "2 créneaux". The
  // length arrives as finished text, unit included, because the sentence adds none.
  pick: (n: number, length: string) => `Choisis ${n} créneau${s(n, 'x')} de ${length}`,
  myChoice: 'Mon choix',
  bookedAtOnce:
    'Le créneau est réservé pour toi dès que tu valides ; le bureau évalue ton test puis confirme ta session.',
  cancel: 'Annuler',
  book: 'Réserver ce créneau',
  slotTaken: "Ce créneau vient d'être pris — choisis-en un autre.",
  testFirst: "Envoie d'abord ton test d'évaluation.",
  bookFailed: "Impossible d'enregistrer ce choix.",
};
/**
 * Taken from the French object without "as const", so its values count as plain strings and a
 * translation may differ. For the same reason steps is a list of any length: the compiler won't
 * notice a step left out, so the four have to be kept in the same order by hand.
 */
type Textes = typeof fr;

/**
 * The parameters of the functions need no types of their own here or in the dictionaries below;
 * they get them from Textes.
 */
const en: Textes = {
  title: 'My evaluation test',
  subtitle: 'Download, fill in and send your test — no session needed',
  none: 'No evaluation test is asked of you',
  noneWhy:
    'This section only appears if a level evaluation was asked for when you registered. If you think this is a mistake, write to the office from the support page.',

  released: 'Your slot has been released',
  releasedChoose:
    'Your registration remains valid: now choose your new slot with your teacher — or the same one if it is still free.',
  releasedSendFirst:
    'We did not receive your test in time. Your registration remains valid: send your test below, then choose a new slot (or the same one if it is still free).',
  chooseSlot: 'Choose my slot',
  reclaimed: 'New slot booked — the office will confirm your session once your test has been evaluated.',

  sentTitle: 'Test sent — waiting to be processed',
  // The ending is added to the noun alone: 3 gives "3 files".
  sentText: (files) =>
    `The office has received your test (${files} file${s(files)}). Your level will be determined and then sent to you by e-mail. There is nothing for you to do.`,
  sentOn: 'Sent on',

  handInTitle: 'Your evaluation exam',
  handInText:
    'Do your evaluation exam, then send it here (photos or PDF). It will go straight to the office, which will determine your level.',
  unpaid:
    'Your payment has not been confirmed yet. You can already prepare your exam: it will be processed as soon as your payment is received.',
  steps: [
    'Download the test below.',
    'Print it, then fill it in by hand.',
    'Photograph or scan each page.',
    'Add the files here and send them to the office.',
  ],
  download: 'Download the test',
  toPrint: 'to print',
  notReady: 'The test is not available for download yet. Ask the office for it from the support page.',
  files: 'Photos or files of your exam',
  filesHint: (max) => `Add your pages one by one or all at once — up to ${max} files.`,
  // Unlike the French line, this one has a true plural, as "ready" doesn't change: "1 file ready",
  // "2 files ready".
  filesReady: (n) => `${n} file${s(n)} ready`,
  filesFull: 'Maximum reached. Remove a file to add another one.',
  message: 'Message (optional)',
  send: 'Send my exam to the office',
  noFile: 'Add at least one photo or file of your exam.',
  // The language given to isoler is that of the dictionary, not of the file name. When a
  // dictionary is copied for a new language, this code must be changed with it, here and in
  // planning.
  fileFailed: (name) => `“${isoler(name, 'en')}” could not be sent.`,
  sendFailed: 'Could not be sent. Try again or contact the office.',
  handedIn: 'Your exam has been passed on to the office ✅',

  planning: (teacher) => `Schedule of ${isoler(teacher, 'en')} — only the green slots are free.`,
  nothingToChoose: 'No slot to choose at the moment.',
  formerSlot: 'Your former slot',
  formerSlotFree: 'It was released; you can take it back if it is still green, or choose another one.',
  // No second argument, because the plain s is the right ending for "slot".
  pick: (n, length) => `Choose ${n} slot${s(n)} of ${length}`,
  myChoice: 'My choice',
  bookedAtOnce:
    'The slot is booked for you as soon as you confirm; the office evaluates your test, then confirms your session.',
  cancel: 'Cancel',
  book: 'Book this slot',
  slotTaken: 'This slot has just been taken — choose another one.',
  testFirst: 'Send your evaluation test first.',
  bookFailed: 'This choice could not be saved.',
};

/**
 * Arabic needs four forms: one, two, the plural for 3 to 10, and the singular in the accusative
 * from 11 on. One and two carry the number in the word itself. The forms are those of an object,
 * since they follow the verb "choose"; that is why the dual ends differently from the one used for
 * files.
 */
const creneauxAr = (n: number) => compterAr(n, 'موعدًا واحدًا', 'موعدين', 'مواعيد', 'موعدًا');

/**
 * Counted nouns go through compterAr, as an ending added to the word can't express the Arabic
 * forms. Isolation matters most here: a Latin name inside a right-to-left sentence could otherwise
 * pull the punctuation beside it to the wrong side.
 */
const ar: Textes = {
  title: 'اختبار تحديد مستواي',
  subtitle: 'حمّل اختبارك واملأه وأرسله — دون الحاجة إلى جلسة',
  none: 'لا يُطلب منك أي اختبار لتحديد المستوى',
  noneWhy: 'لا يظهر هذا القسم إلا إذا طُلب تحديد المستوى عند تسجيلك. إذا كنت ترى أن هناك خطأ، فراسل المكتب من صفحة الدعم.',

  released: 'أُلغي حجز موعدك',
  releasedChoose: 'لا يزال تسجيلك ساريًا: اختر الآن موعدك الجديد مع معلمك — أو الموعد نفسه إن كان لا يزال متاحًا.',
  releasedSendFirst:
    'لم يصلنا اختبارك في الوقت المحدد. لا يزال تسجيلك ساريًا: أرسل اختبارك أدناه، ثم اختر موعدًا جديدًا (أو الموعد نفسه إن كان لا يزال متاحًا).',
  chooseSlot: 'اختيار موعدي',
  reclaimed: 'تم حجز الموعد الجديد — سيؤكد المكتب جلستك بعد تقييم اختبارك.',

  sentTitle: 'أُرسل الاختبار — قيد المعالجة',
  // The count stands alone in brackets and is no object, hence the nominative dual for two files.
  sentText: (files) =>
    `استلم المكتب اختبارك (${compterAr(files, 'ملف واحد', 'ملفان', 'ملفات', 'ملفًا')}). سيُحدَّد مستواك ثم يصلك عبر البريد الإلكتروني. لا يلزمك أي إجراء.`,
  sentOn: 'أُرسل في',

  handInTitle: 'امتحان تحديد مستواك',
  handInText: 'أجرِ امتحان تحديد المستوى ثم أرسله هنا (صور أو PDF). سيصل تلقائيًا إلى المكتب الذي سيحدد مستواك.',
  unpaid: 'لم يتأكد دفعك بعد. يمكنك تحضير امتحانك من الآن: ستتم معالجته فور استلام المبلغ.',
  steps: [
    'حمّل الاختبار أدناه.',
    'اطبعه ثم املأه بخط اليد.',
    'صوّر كل صفحة أو امسحها ضوئيًا.',
    'أضف الملفات هنا وأرسلها إلى المكتب.',
  ],
  download: 'تحميل الاختبار',
  toPrint: 'للطباعة',
  notReady: 'الاختبار غير متاح للتحميل بعد. اطلبه من المكتب عبر صفحة الدعم.',
  files: 'صور امتحانك أو ملفاته',
  // The noun is written in the form that goes with 11 to 99, which fits the limit of 20. With a
  // limit of 10 or less the word itself would have to change.
  filesHint: (max) => `أضف صفحاتك واحدة تلو الأخرى أو كلها معًا — حتى ${max} ملفًا.`,
  // The adjective agrees with the noun, so the four forms are whole phrases: "ready" is singular,
  // dual or plural along with "file".
  filesReady: (n) => compterAr(n, 'ملف واحد جاهز', 'ملفان جاهزان', 'ملفات جاهزة', 'ملفًا جاهزًا'),
  filesFull: 'بلغت الحد الأقصى. احذف ملفًا لإضافة آخر.',
  message: 'رسالة (اختياري)',
  send: 'إرسال امتحاني إلى المكتب',
  noFile: 'أضف صورة أو ملفًا واحدًا على الأقل من امتحانك.',
  fileFailed: (name) => `تعذّر إرسال «${isoler(name, 'ar')}».`,
  sendFailed: 'تعذّر الإرسال. حاول مرة أخرى أو تواصل مع المكتب.',
  handedIn: 'أُرسل امتحانك إلى المكتب ✅',

  planning: (teacher) => `جدول ${isoler(teacher, 'ar')} — المواعيد الخضراء وحدها متاحة.`,
  nothingToChoose: 'لا يوجد موعد للاختيار حاليًا.',
  formerSlot: 'موعدك السابق',
  formerSlotFree: 'أُلغي حجزه؛ يمكنك استعادته إن كان لا يزال أخضر، أو اختيار غيره.',
  // The number and its noun come from creneauxAr as one piece; for one and two there is no digit
  // to put before them, so n must not be written out here as well.
  pick: (n, length) => `اختر ${creneauxAr(n)} لمدة ${length}`,
  myChoice: 'اختياري',
  bookedAtOnce: 'يُحجز الموعد لك فور التأكيد؛ يقيّم المكتب اختبارك ثم يؤكد جلستك.',
  cancel: 'إلغاء',
  book: 'حجز هذا الموعد',
  slotTaken: 'حُجز هذا الموعد للتو — اختر غيره.',
  testFirst: 'أرسل أولًا اختبار تحديد المستوى.',
  bookFailed: 'تعذّر حفظ هذا الاختيار.',
};

/**
 * Russian counts with three forms, which compterRu receives in the order of 1, 2 and 5.
 */
const ru: Textes = {
  title: 'Мой оценочный тест',
  subtitle: 'Скачайте, заполните и отправьте свой тест — сессия не нужна',
  none: 'От вас не требуется оценочный тест',
  noneWhy:
    'Этот раздел нужен, только если при регистрации была запрошена оценка уровня. Если вы считаете, что это ошибка, напишите в офис через поддержку.',

  released: 'Ваш слот освобождён',
  releasedChoose:
    'Ваша регистрация остаётся в силе: выберите новый слот у своего преподавателя — или прежний, если он ещё свободен.',
  releasedSendFirst:
    'Мы не получили ваш тест в срок. Ваша регистрация остаётся в силе: отправьте тест ниже, затем выберите новый слот (или прежний, если он ещё свободен).',
  chooseSlot: 'Выбрать слот',
  reclaimed: 'Новый слот забронирован — офис подтвердит вашу сессию после проверки теста.',

  sentTitle: 'Тест отправлен — ожидает проверки',
  // The last digits decide: 1 and 21 take the first form, 2 to 4 the second, 5 to 20 the third. So
  // 21 files read like one, while 11 don't.
  sentText: (files) =>
    `Офис получил ваш тест (${compterRu(files, 'файл', 'файла', 'файлов')}). Ваш уровень определят и сообщат вам по электронной почте. От вас ничего не требуется.`,
  sentOn: 'Отправлен',

  handInTitle: 'Ваш оценочный экзамен',
  handInText:
    'Выполните оценочный экзамен и отправьте его здесь (фото или PDF). Он автоматически попадёт в офис, который определит ваш уровень.',
  unpaid: 'Ваш платёж ещё не подтверждён. Вы уже можете готовить экзамен: его проверят, как только поступит оплата.',
  steps: [
    'Скачайте тест ниже.',
    'Распечатайте его и заполните от руки.',
    'Сфотографируйте или отсканируйте каждую страницу.',
    'Добавьте файлы здесь и отправьте их в офис.',
  ],
  download: 'Скачать тест',
  toPrint: 'для печати',
  notReady: 'Тест пока нельзя скачать. Попросите его у офиса через поддержку.',
  files: 'Фото или файлы вашего экзамена',
  // A fixed form is enough, since the genitive plural after "до" suits a limit of 20. A limit such
  // as 21 would need the singular.
  filesHint: (max) => `Добавляйте страницы по одной или все сразу — до ${max} файлов.`,
  // "Готово" stands first, before the colon, so that no adjective has to agree with the number of
  // files.
  filesReady: (n) => `Готово: ${compterRu(n, 'файл', 'файла', 'файлов')}`,
  filesFull: 'Достигнут максимум. Уберите файл, чтобы добавить другой.',
  message: 'Сообщение (необязательно)',
  send: 'Отправить экзамен в офис',
  noFile: 'Добавьте хотя бы одно фото или файл вашего экзамена.',
  fileFailed: (name) => `Не удалось отправить «${isoler(name, 'ru')}».`,
  sendFailed: 'Не удалось отправить. Попробуйте ещё раз или напишите в офис.',
  handedIn: 'Ваш экзамен передан в офис ✅',

  // The colon keeps the teacher's name in its basic form. In a phrase like "schedule of" it would
  // have to be declined, which can't be done to a name that is passed in.
  planning: (teacher) => `Расписание: ${isoler(teacher, 'ru')} — свободны только зелёные слоты.`,
  nothingToChoose: 'Сейчас нет слотов для выбора.',
  formerSlot: 'Ваш прежний слот',
  formerSlotFree: 'Он освобождён; его можно вернуть, если он ещё зелёный, или выбрать другой.',
  // The same three forms work after the verb, because for this noun the accusative equals the
  // nominative.
  pick: (n, length) => `Выберите ${compterRu(n, 'слот', 'слота', 'слотов')} по ${length}`,
  myChoice: 'Мой выбор',
  bookedAtOnce: 'Слот бронируется за вами сразу после подтверждения; офис проверяет тест и затем подтверждает сессию.',
  cancel: 'Отмена',
  book: 'Забронировать этот слот',
  slotTaken: 'Этот слот только что заняли — выберите другой.',
  testFirst: 'Сначала отправьте оценочный тест.',
  bookFailed: 'Не удалось сохранить этот выбор.',
};

/**
 * Addresses the student informally throughout; a new text should keep to that.
 */
const es: Textes = {
  title: 'Mi prueba de nivel',
  subtitle: 'Descarga, rellena y envía tu prueba — no hace falta ninguna sesión',
  none: 'No se te pide ninguna prueba de nivel',
  noneWhy:
    'Este apartado solo aparece si se pidió una evaluación de nivel al inscribirte. Si crees que es un error, escribe a la secretaría desde el soporte.',

  released: 'Tu horario ha quedado liberado',
  releasedChoose:
    'Tu inscripción sigue siendo válida: elige ahora tu nuevo horario con tu profesor — o el mismo si sigue libre.',
  releasedSendFirst:
    'No hemos recibido tu prueba a tiempo. Tu inscripción sigue siendo válida: envía tu prueba aquí abajo y después elige un nuevo horario (o el mismo si sigue libre).',
  chooseSlot: 'Elegir mi horario',
  reclaimed: 'Nuevo horario reservado — la secretaría confirmará tu sesión tras evaluar tu prueba.',

  sentTitle: 'Prueba enviada — pendiente de tramitar',
  sentText: (files) =>
    `La secretaría ha recibido tu prueba (${files} archivo${s(files)}). Se determinará tu nivel y se te comunicará por correo electrónico. No tienes que hacer nada.`,
  sentOn: 'Enviada el',

  handInTitle: 'Tu examen de nivel',
  handInText:
    'Haz tu examen de nivel y envíalo aquí (fotos o PDF). Llegará automáticamente a la secretaría, que determinará tu nivel.',
  unpaid:
    'Tu pago todavía no se ha confirmado. Ya puedes preparar tu examen: se tramitará en cuanto se reciba tu pago.',
  steps: [
    'Descarga la prueba aquí abajo.',
    'Imprímela y rellénala a mano.',
    'Fotografía o escanea cada página.',
    'Añade los archivos aquí y envíalos a la secretaría.',
  ],
  download: 'Descargar la prueba',
  toPrint: 'para imprimir',
  notReady: 'La prueba todavía no se puede descargar. Pídela a la secretaría desde el soporte.',
  files: 'Fotos o archivos de tu examen',
  filesHint: (max) => `Añade tus páginas una a una o todas a la vez — hasta ${max} archivos.`,
  // Noun and adjective both take the ending: "1 archivo listo", "2 archivos listos". Changing just
  // one of them would break the agreement.
  filesReady: (n) => `${n} archivo${s(n)} listo${s(n)}`,
  filesFull: 'Máximo alcanzado. Quita un archivo para añadir otro.',
  message: 'Mensaje (opcional)',
  send: 'Enviar mi examen a la secretaría',
  noFile: 'Añade al menos una foto o un archivo de tu examen.',
  fileFailed: (name) => `No se ha podido enviar «${isoler(name, 'es')}».`,
  sendFailed: 'No se ha podido enviar. Inténtalo de nuevo o contacta con la secretaría.',
  handedIn: 'Tu examen se ha enviado a la secretaría ✅',

  planning: (teacher) => `Horario de ${isoler(teacher, 'es')} — solo los huecos verdes están libres.`,
  nothingToChoose: 'No hay ningún horario para elegir por el momento.',
  formerSlot: 'Tu horario anterior',
  formerSlotFree: 'Quedó liberado; puedes recuperarlo si sigue en verde, o elegir otro.',
  // "Horario" stands for a single lesson time here, so it is the word that gets the plural: 2
  // gives "2 horarios".
  pick: (n, length) => `Elige ${n} horario${s(n)} de ${length}`,
  myChoice: 'Mi elección',
  bookedAtOnce:
    'El horario queda reservado para ti en cuanto confirmas; la secretaría evalúa tu prueba y después confirma tu sesión.',
  cancel: 'Cancelar',
  book: 'Reservar este horario',
  slotTaken: 'Alguien acaba de reservar este horario — elige otro.',
  testFirst: 'Envía primero tu prueba de nivel.',
  bookFailed: 'No se ha podido guardar esta elección.',
};

/**
 * Because of the Record type, a language added to Langue without a dictionary stops the build, and
 * a lookup by the app's language needs no fallback. The constants are named after the language
 * codes, as their names become the keys.
 */
export const PLACEMENT_TEXTS: Record<Langue, Textes> = { fr, en, ar, ru, es };
