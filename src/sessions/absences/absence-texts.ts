/*
 * Holds the wording of the absence screens in five languages, from the choice of a make-up to the
 * messages after saving. The French object sets the shape: its type is taken as `Textes`, and the
 * other four must match it, so a text missing in one language fails to compile. Texts that depend
 * on a count, a date or on whose absence it is are functions, which lets each language place and
 * inflect the value in its own way. Keys ending in `Html` contain `<b>` tags and have to be
 * rendered as markup; the others are plain text. The table at the end gives the texts by language.
 */
import { compterAr, compterRu, s } from '../../l10n/counts';
import type { Langue } from '../../l10n/langue';

/**
 * A key is added here first, and the compiler then asks for it in the other languages. The
 * parameters carry their types here because there is nothing to infer them from.
 */
const fr = {
  titleDeclare: 'Déclarer une absence',
  titleTeacherAbsent: 'Cours ajouté (absence du professeur)',
  titleReschedule: 'Demander un rattrapage',
  titleEndOfSession: 'Reporter en fin de session',
  titleWho: 'Qui sera absent ?',
  all: 'Tous',
  /** `sienne`, here and below: it is the reader who will be away. */
  chooseIntro: (sienne: boolean) =>
    `${sienne ? 'Votre ' : "L'"}absence sera enregistrée et le cours marqué « en attente de confirmation ». Choisissez ensuite comment récupérer ce cours :`,
  sharedMoved: 'Ce cours est partagé : il sera déplacé pour tous les élèves.',
  sharedLost: 'Ce cours est partagé : les autres élèves le perdent aussi.',
  quotaLabel: "Quota d'absences",
  // Noun and adjective each take their own ending, as both agree with the number in French.
  remaining: (n: number) => `${n} absence${s(n)} restante${s(n)}`,
  // True stands for a lesson added at the end of the session, false for a time that the student
  // picks. These are the two modes of `ModeDeReport`; a request for no make-up has no wording
  // here.
  pendingAlreadyMode: (finDeSession: boolean) =>
    `Vous avez déjà une demande de report en attente (${finDeSession ? 'ajout en fin de session' : "choix d'un créneau"}).`,
  pendingWaitLong:
    "Merci d'attendre la réponse du bureau : vous pourrez faire une nouvelle demande dès qu'elle aura été acceptée ou refusée.",
  pendingAlready: 'Vous avez déjà une demande de report en attente.',
  pendingWait: "Merci d'attendre la réponse du bureau.",
  opt1: 'Demander un rattrapage',
  opt1Hint: 'Choisir un créneau parmi les disponibilités du professeur. Soumis à validation.',
  opt2: 'Ajouter le cours en fin de session',
  opt2Hint: 'La date de fin est étendue automatiquement. Confirmation par le bureau.',
  // Both arguments are strings, so swapping them would still compile. `date` is the day on which
  // the teacher was absent and follows "le", so it must come without an article; `semaine` is a
  // whole phrase such as `libelleSemaine` writes. The promise of no quota and no notice, and the
  // limit to the same week, mirror the refusal rules for such lessons and have to change with
  // them.
  teacherAbsentInfoHtml: (date: string, semaine: string) =>
    `Ce cours a été <b>ajouté automatiquement en fin de session</b> parce que votre professeur était absent le ${date}. Si vous préférez, vous pouvez le reporter à <b>un autre jour de la même semaine</b> (${semaine}). Ni quota ni préavis : ce n'est pas votre absence. Le bureau confirmera.`,
  chooseAnotherDay: 'Choisir un autre jour cette semaine',
  // `semaine` brings its own "du … au …", so no preposition stands before it.
  chooseAnotherDayHint: (semaine: string) => `Parmi les disponibilités du professeur, ${semaine}. Soumis à validation.`,
  // The phrase for the week closes the sentence: "Plus aucun créneau libre du lundi 23 mars au
  // dimanche 29 mars."
  noneLeft: (semaine: string) => `Plus aucun créneau libre ${semaine}.`,
  cannotMakeupQuota:
    "Cette absence ne peut pas faire l'objet d'un rattrapage, car votre quota de rattrapage est dépassé.",
  cannotMakeup24h:
    "Cette absence ne peut pas faire l'objet d'un rattrapage, car le délai minimum de 24 heures n'est pas respecté.",
  cannotMakeupBoth:
    "Cette absence ne peut pas faire l'objet d'un rattrapage, car votre quota de rattrapage est dépassé et le délai minimum de 24 heures n'est pas respecté.",
  // First the absences used, then those allowed; both are numbers, so the compiler won't notice a
  // swap. `used` isn't capped by `sessionQuota`, and the text can read "3 sur 2".
  quotaExceededHtml: (used: number, quota: number) =>
    `Quota d'absences dépassé : <b>${used}</b> sur <b>${quota}</b> autorisée(s) pour cette session.`,
  // 'votre ' ends in a space and "l'" does not, because the word "absence" follows the placeholder
  // directly. Dropping that space would join the two words. They are in lower case here, in the
  // middle of the sentence, unlike in `chooseIntro`.
  stillDeclareHtml: (sienne: boolean) =>
    `Vous pouvez tout de même déclarer ${sienne ? 'votre ' : "l'"}absence : le cours <b>ne sera pas rattrapé</b> et restera <b>comptabilisé</b> dans la session. Le professeur sera automatiquement prévenu afin qu'il ne se connecte pas inutilement.`,
  reasonOptional: "Motif de l'absence (facultatif)",
  reasonOptionalShort: 'Motif (facultatif)',
  loseTitle: 'Perdre ce cours ?',
  loseText:
    "Il ne sera pas rattrapé et restera compté dans la session. Votre professeur est prévenu aussitôt : cela ne s'annule pas.",
  notPlanned: "Ce cours n'est plus prévu.",
  begun: 'Ce cours a déjà commencé.',
  moved: "Ce cours a changé d'horaire entre-temps :",
  declareNoMakeup: 'Déclarer une absence non rattrapable',
  saving: 'Enregistrement…',
  declareAddedHint: 'Ce cours ne sera pas rattrapé et restera compté dans la session.',
  // One message serves for short notice, a used-up quota and both together, hence the "et/ou": it
  // isn't told which one applied. The 24 hours are written out here and in the `cannotMakeup`
  // texts of every language, so another notice period means editing all of them.
  countedOk: (sienne: boolean) =>
    `${sienne ? 'Votre ' : "L'"}absence a bien été enregistrée. En revanche, ce cours ne pourra pas être rattrapé, car vous n'avez pas respecté les conditions de rattrapage (préavis de 24 heures et/ou quota d'absences dépassé). Le professeur sera tout de même informé afin qu'il ne se connecte pas inutilement.`,
  // Says nothing of notice or quota, unlike `countedOk`: those conditions don't apply to a lesson
  // that was added because the teacher was absent.
  addedCountedOk: (sienne: boolean) =>
    `${sienne ? 'Votre ' : "L'"}absence a bien été enregistrée. Ce cours ne sera pas rattrapé. Le professeur est informé afin qu'il ne se connecte pas inutilement.`,
  pickSlot: 'Choisissez un créneau libre dans le planning du professeur',
  // The date follows "le" and so comes without an article. It is meant as the last day allowed,
  // that day included, which agrees with `limiteDeReport` setting the limit at 23:59.
  limitHint: (date: string) =>
    `Au plus tard le ${date} (fin de votre session) : les dates de vos cours doivent se suivre. Pour plus tard, il n'y a pas de report possible.`,
  selected: 'Sélectionné :',
  computingDate: 'Calcul de la date…',
  cannotComputeEnd: 'Impossible de calculer la date de fin de session.',
  proposedDate: 'Date proposée :',
  officeWillConfirm: 'Le bureau sera notifié pour confirmation.',
  sendRequest: 'Envoyer la demande',
  requestSentOk: 'Demande envoyée. Le cours est en attente de confirmation par le bureau.',
  requestAcceptedOk: 'Demande acceptée : le cours est déplacé.',
  genericError: 'Erreur',
};
/**
 * Since `fr` isn't declared `as const`, its texts have the type string and not their exact
 * wording. With literal types no translation could satisfy this type.
 */
type Textes = typeof fr;

/**
 * The annotation makes the compiler compare the keys with the French ones and also gives the
 * functions below their parameter types.
 */
const en: Textes = {
  titleDeclare: 'Declare an absence',
  titleTeacherAbsent: 'Added lesson (teacher absent)',
  titleReschedule: 'Ask for a make-up lesson',
  titleEndOfSession: 'Move to the end of the session',
  titleWho: 'Who will be away?',
  all: 'All of them',
  // The space after "Your" or "The" belongs to the template here, so the two values have none,
  // unlike the French ones.
  chooseIntro: (sienne) =>
    `${sienne ? 'Your' : 'The'} absence will be recorded and the lesson marked “awaiting confirmation”. Then choose how to make up this lesson:`,
  sharedMoved: 'This lesson is shared: it will be moved for all its students.',
  sharedLost: 'This lesson is shared: the other students lose it too.',
  quotaLabel: 'Absence quota',
  // Only the noun changes with the number; "left" stays as it is.
  remaining: (n) => `${n} absence${s(n)} left`,
  // The words in brackets are noun phrases, not sentences, as they merely explain which kind of
  // request is waiting.
  pendingAlreadyMode: (finDeSession) =>
    `You already have a request to move a lesson waiting (${finDeSession ? 'added at the end of the session' : 'choice of a time'}).`,
  pendingWaitLong:
    'Please wait for the answer of the office: you can make a new request as soon as this one is accepted or refused.',
  pendingAlready: 'You already have a request to move a lesson waiting.',
  pendingWait: 'Please wait for the answer of the office.',
  opt1: 'Ask for a make-up lesson',
  opt1Hint: "Choose one of the teacher's free times. Subject to confirmation.",
  opt2: 'Add the lesson at the end of the session',
  opt2Hint: 'The end date moves automatically. Confirmed by the office.',
  // "on" stands before the date, so the value must be a bare date such as "19 March". The week is
  // in brackets and keeps its own "from … to …".
  teacherAbsentInfoHtml: (date, semaine) =>
    `This lesson was <b>added automatically at the end of the session</b> because your teacher was absent on ${date}. If you prefer, you can move it to <b>another day of the same week</b> (${semaine}). No quota and no notice: it is not your absence. The office will confirm.`,
  chooseAnotherDay: 'Choose another day of that week',
  // A comma leads into the week, which reads "from Monday 23 March to Sunday 29 March" and ends
  // the sentence.
  chooseAnotherDayHint: (semaine) => `Among the teacher's free times, ${semaine}. Subject to confirmation.`,
  // There is no "in" or "for" before the placeholder, as it would clash with the "from" that the
  // week begins with.
  noneLeft: (semaine) => `No free time left ${semaine}.`,
  cannotMakeupQuota: 'This absence can’t be made up for, because your make-up quota is used up.',
  cannotMakeup24h: 'This absence can’t be made up for, because the minimum notice of 24 hours has passed.',
  cannotMakeupBoth:
    'This absence can’t be made up for, because your make-up quota is used up and the minimum notice of 24 hours has passed.',
  // The wording around the figures avoids a noun after them, so it needs no plural whatever the
  // quota is.
  quotaExceededHtml: (used, quota) =>
    `Absence quota used up: <b>${used}</b> of <b>${quota}</b> allowed for this session.`,
  // Says "the" when somebody other than the reader will be away, for instance when one person
  // declares it for another.
  stillDeclareHtml: (sienne) =>
    `You can still declare ${sienne ? 'your' : 'the'} absence: the lesson <b>will not be made up</b> and stays <b>counted</b> in the session. The teacher will be told automatically, so as not to connect for nothing.`,
  reasonOptional: 'Reason for the absence (optional)',
  reasonOptionalShort: 'Reason (optional)',
  loseTitle: 'Lose this lesson?',
  loseText:
    'It will not be made up and still counts in the session. Your teacher is told at once: this can’t be undone.',
  notPlanned: 'This lesson is no longer planned.',
  begun: 'This lesson has already begun.',
  moved: 'This lesson has been moved in the meantime:',
  declareNoMakeup: 'Declare an absence without make-up',
  saving: 'Saving…',
  declareAddedHint: 'This lesson will not be made up and still counts in the session.',
  // "Still" refers to the teacher being told although the make-up is lost; the absence itself has
  // been saved in either case.
  countedOk: (sienne) =>
    `${sienne ? 'Your' : 'The'} absence has been recorded. However, this lesson can’t be made up, because the conditions were not met (24 hours’ notice and/or absence quota used up). The teacher will still be told, so as not to connect for nothing.`,
  // Gives no reason why the lesson is not made up, so it also fits when the notice was long enough
  // and quota was left.
  addedCountedOk: (sienne) =>
    `${sienne ? 'Your' : 'The'} absence has been recorded. This lesson will not be made up. The teacher will be told, so as not to connect for nothing.`,
  pickSlot: "Choose a free time in the teacher's schedule",
  // The date comes right after "No later than" and is followed by a bracket, so it should carry no
  // closing punctuation of its own.
  limitHint: (date) =>
    `No later than ${date} (end of your session): the dates of your lessons have to follow each other. A later date is not possible.`,
  selected: 'Selected:',
  computingDate: 'Working out the date…',
  cannotComputeEnd: 'The end date of the session can’t be worked out.',
  proposedDate: 'Proposed date:',
  officeWillConfirm: 'The office will be told and will confirm.',
  sendRequest: 'Send the request',
  requestSentOk: 'Request sent. The lesson is waiting to be confirmed by the office.',
  requestAcceptedOk: 'Request accepted: the lesson has been moved.',
  genericError: 'Error',
};

/**
 * The strings are stored in reading order, although an editor may show the placeholders elsewhere
 * because of the right-to-left script. When moving one, go by its position in the text and not by
 * where it appears on the line.
 */
const ar: Textes = {
  titleDeclare: 'التصريح بغياب',
  titleTeacherAbsent: 'حصة مضافة (غياب الأستاذ)',
  titleReschedule: 'طلب حصة تعويضية',
  titleEndOfSession: 'التأجيل إلى نهاية الجلسة',
  titleWho: 'من سيغيب؟',
  all: 'الجميع',
  // The whole word is swapped, not a word before it: "your" is a suffix in Arabic and excludes the
  // article that the neutral form carries.
  chooseIntro: (sienne) =>
    `سيُسجَّل ${sienne ? 'غيابك' : 'الغياب'} وتُوضع الحصة «في انتظار التأكيد». اختر بعد ذلك كيف تريد تعويض هذه الحصة:`,
  sharedMoved: 'هذه حصة مشتركة: ستُنقل لجميع الطلاب.',
  sharedLost: 'هذه حصة مشتركة: سيفقدها الطلاب الآخرون أيضًا.',
  quotaLabel: 'الغيابات المسموح بها',
  // Arabic has separate forms for one, two, a few and many, passed in that order. The number isn't
  // printed by this template, so the helper's result has to bring it along; adding `n` here would
  // show it twice.
  remaining: (n) => `المتبقي: ${compterAr(n, 'غياب واحد', 'غيابان', 'غيابات', 'غيابًا')}`,
  // The two values stand in brackets, outside the grammar of the sentence, so they need no case or
  // agreement.
  pendingAlreadyMode: (finDeSession) =>
    `لديك طلب تأجيل قيد الانتظار (${finDeSession ? 'إضافة في نهاية الجلسة' : 'اختيار موعد'}).`,
  pendingWaitLong: 'يرجى انتظار رد المكتب: يمكنك تقديم طلب جديد فور قبول هذا الطلب أو رفضه.',
  pendingAlready: 'لديك طلب تأجيل قيد الانتظار.',
  pendingWait: 'يرجى انتظار رد المكتب.',
  opt1: 'طلب حصة تعويضية',
  opt1Hint: 'اختيار موعد من الأوقات المتاحة للأستاذ. يخضع للتأكيد.',
  opt2: 'إضافة الحصة في نهاية الجلسة',
  opt2Hint: 'يُمدَّد تاريخ النهاية تلقائيًا. يؤكده المكتب.',
  // The word for "day" stands before the date, so the date is given alone. The bold part opens the
  // sentence here because the verb comes first, which moves the tags compared with the French
  // text.
  teacherAbsentInfoHtml: (date, semaine) =>
    `<b>أُضيفت هذه الحصة تلقائيًا في نهاية الجلسة</b> لأن أستاذك كان غائبًا يوم ${date}. إذا كنت تفضل، يمكنك نقلها إلى <b>يوم آخر من الأسبوع نفسه</b> (${semaine}). دون حد للغيابات ودون إشعار مسبق: فالغياب ليس غيابك. سيؤكد المكتب ذلك.`,
  chooseAnotherDay: 'اختيار يوم آخر من ذلك الأسبوع',
  // The week begins with its own word for "from", so it follows the comma directly.
  chooseAnotherDayHint: (semaine) => `من الأوقات المتاحة للأستاذ، ${semaine}. يخضع للتأكيد.`,
  // The same phrase ends the sentence here, and the full stop comes from the template.
  noneLeft: (semaine) => `لم يبق أي موعد متاح ${semaine}.`,
  cannotMakeupQuota: 'لا يمكن تعويض هذا الغياب، لأنك تجاوزت الحد المسموح به للتعويض.',
  cannotMakeup24h: 'لا يمكن تعويض هذا الغياب، لأن مهلة الإشعار الدنيا (24 ساعة) لم تُحترم.',
  cannotMakeupBoth:
    'لا يمكن تعويض هذا الغياب، لأنك تجاوزت الحد المسموح به للتعويض ولأن مهلة الإشعار الدنيا (24 ساعة) لم تُحترم.',
  // The order of the figures is the same as in French, used and then allowed, although the line is
  // read from right to left.
  quotaExceededHtml: (used, quota) =>
    `تم تجاوز حد الغيابات: <b>${used}</b> من أصل <b>${quota}</b> مسموح بها في هذه الجلسة.`,
  // The preposition is written together with the word that follows it, so it is part of both
  // values. The forms used in `chooseIntro` lack it and can't be reused here.
  stillDeclareHtml: (sienne) =>
    `يمكنك مع ذلك التصريح ${sienne ? 'بغيابك' : 'بالغياب'}: <b>لن تُعوَّض الحصة</b> وستبقى <b>محسوبة</b> ضمن الجلسة. سيُبلَّغ الأستاذ تلقائيًا حتى لا يتصل دون فائدة.`,
  reasonOptional: 'سبب الغياب (اختياري)',
  reasonOptionalShort: 'السبب (اختياري)',
  loseTitle: 'هل تتخلّى عن هذه الحصة؟',
  loseText: 'لن تُعوَّض وستبقى محسوبة ضمن الجلسة. يُبلَّغ أستاذك فورًا، ولا يمكن التراجع عن ذلك.',
  notPlanned: 'لم تعد هذه الحصة مقرّرة.',
  begun: 'لقد بدأت هذه الحصة بالفعل.',
  moved: 'تغيّر موعد هذه الحصة في هذه الأثناء:',
  declareNoMakeup: 'التصريح بغياب دون تعويض',
  saving: 'جارٍ الحفظ…',
  declareAddedHint: 'لن تُعوَّض هذه الحصة وستبقى محسوبة ضمن الجلسة.',
  // Here the absence is the object of the recording and takes no preposition, so the bare forms
  // return.
  countedOk: (sienne) =>
    `تم تسجيل ${sienne ? 'غيابك' : 'الغياب'}. غير أن هذه الحصة لا يمكن تعويضها، لأن شروط التعويض لم تُحترم (إشعار قبل 24 ساعة و/أو تجاوز حد الغيابات). سيُبلَّغ الأستاذ مع ذلك حتى لا يتصل دون فائدة.`,
  // Shares its first sentence with `countedOk`; a change to how the recording is confirmed belongs
  // in both.
  addedCountedOk: (sienne) =>
    `تم تسجيل ${sienne ? 'غيابك' : 'الغياب'}. لن تُعوَّض هذه الحصة. سيُبلَّغ الأستاذ حتى لا يتصل دون فائدة.`,
  pickSlot: 'اختر موعدًا متاحًا من جدول الأستاذ',
  // The date is followed by an explanation in brackets, so it should be a day without a time or
  // further text.
  limitHint: (date) =>
    `في موعد أقصاه ${date} (نهاية جلستك): يجب أن تتوالى تواريخ حصصك. ولا يمكن التأجيل إلى ما بعد ذلك.`,
  selected: 'الموعد المختار:',
  computingDate: 'جارٍ حساب التاريخ…',
  cannotComputeEnd: 'تعذر حساب تاريخ نهاية الجلسة.',
  proposedDate: 'التاريخ المقترح:',
  officeWillConfirm: 'سيُبلَّغ المكتب للتأكيد.',
  sendRequest: 'إرسال الطلب',
  requestSentOk: 'أُرسل الطلب. الحصة في انتظار تأكيد المكتب.',
  requestAcceptedOk: 'قُبل طلبك: نُقلت الحصة.',
  genericError: 'خطأ',
};

/**
 * Russian has no article, so several texts below swap or drop whole words where the other
 * languages merely exchange "your" for "the".
 */
const ru: Textes = {
  titleDeclare: 'Сообщить о пропуске',
  titleTeacherAbsent: 'Добавленный урок (преподавателя не было)',
  titleReschedule: 'Запросить отработку',
  titleEndOfSession: 'Перенести в конец сессии',
  titleWho: 'Кто будет отсутствовать?',
  all: 'Все',
  // The neutral form drops the pronoun, and the noun then opens the sentence. That is why it is
  // capitalised in one value and not in the other.
  chooseIntro: (sienne) =>
    `${sienne ? 'Ваш пропуск' : 'Пропуск'} будет записан, а урок отмечен как «ожидает подтверждения». Затем выберите, как отработать этот урок:`,
  sharedMoved: 'Это общий урок: он будет перенесён для всех учеников.',
  sharedLost: 'Это общий урок: другие ученики тоже его потеряют.',
  quotaLabel: 'Квота пропусков',
  // The three forms are those after 1, after 2 to 4, and after 5 or more: 1 пропуск, 2 пропуска, 5
  // пропусков. The last digits decide, so 21 goes with the first form and 11 with the third. The
  // label before the colon keeps the verb from having to agree.
  remaining: (n) => `Осталось: ${compterRu(n, 'пропуск', 'пропуска', 'пропусков')}`,
  // The phrase in brackets is in the nominative, so it can be exchanged without touching the
  // sentence around it.
  pendingAlreadyMode: (finDeSession) =>
    `У вас уже есть запрос на перенос, ожидающий ответа (${finDeSession ? 'добавление в конце сессии' : 'выбор времени'}).`,
  pendingWaitLong:
    'Пожалуйста, дождитесь ответа офиса: новый запрос можно будет отправить, как только этот примут или отклонят.',
  pendingAlready: 'У вас уже есть запрос на перенос, ожидающий ответа.',
  pendingWait: 'Пожалуйста, дождитесь ответа офиса.',
  opt1: 'Запросить отработку',
  opt1Hint: 'Выбрать свободное время преподавателя. Требует подтверждения.',
  opt2: 'Добавить урок в конце сессии',
  opt2Hint: 'Дата окончания продлевается автоматически. Подтверждает офис.',
  // The date is put in brackets, not worked into the sentence, so it needs no case ending to fit.
  teacherAbsentInfoHtml: (date, semaine) =>
    `Этот урок был <b>автоматически добавлен в конце сессии</b>, потому что вашего преподавателя не было (${date}). При желании его можно перенести на <b>другой день той же недели</b> (${semaine}). Без квоты и без предупреждения: это не ваш пропуск. Офис подтвердит.`,
  chooseAnotherDay: 'Выбрать другой день той недели',
  // The week follows a comma as an addition and already carries the cases that its own
  // prepositions ask for.
  chooseAnotherDayHint: (semaine) => `Из свободного времени преподавателя, ${semaine}. Требует подтверждения.`,
  // Unlike in the other languages, the week stands inside the sentence and more words follow it,
  // so the value must not end in a full stop.
  noneLeft: (semaine) => `Свободного времени ${semaine} больше нет.`,
  cannotMakeupQuota: 'Этот пропуск нельзя отработать: квота отработок исчерпана.',
  cannotMakeup24h: 'Этот пропуск нельзя отработать: предупредить нужно было не позднее чем за 24 часа.',
  cannotMakeupBoth:
    'Этот пропуск нельзя отработать: квота отработок исчерпана, и предупредить нужно было не позднее чем за 24 часа.',
  // The closing words stay in the genitive plural whatever the quota is, so no form has to be
  // chosen.
  quotaExceededHtml: (used, quota) =>
    `Квота пропусков исчерпана: <b>${used}</b> из <b>${quota}</b> допустимых в этой сессии.`,
  // The argument is left out because the sentence speaks of "an absence" without an owner and
  // suits both cases. A function with fewer parameters still satisfies `Textes`, and callers pass
  // the argument as usual.
  stillDeclareHtml: () =>
    'Вы всё равно можете сообщить о пропуске: урок <b>не будет отработан</b> и останется <b>учтённым</b> в сессии. Преподаватель получит уведомление автоматически, чтобы не подключаться напрасно.',
  reasonOptional: 'Причина пропуска (необязательно)',
  reasonOptionalShort: 'Причина (необязательно)',
  loseTitle: 'Отказаться от этого урока?',
  loseText: 'Он не будет отработан и останется засчитанным в сессии. Преподаватель узнает сразу: отменить это нельзя.',
  notPlanned: 'Этот урок больше не запланирован.',
  begun: 'Этот урок уже начался.',
  moved: 'Тем временем урок перенесли:',
  declareNoMakeup: 'Сообщить о пропуске без отработки',
  saving: 'Сохранение…',
  declareAddedHint: 'Этот урок не будет отработан и останется засчитанным в сессии.',
  // Both values are masculine, so the verb after them is the same. A different noun would mean
  // changing its ending as well.
  countedOk: (sienne) =>
    `${sienne ? 'Ваш пропуск' : 'Пропуск'} записан. Однако этот урок нельзя отработать, потому что условия не соблюдены (предупреждение за 24 часа и/или квота пропусков). Преподаватель всё равно получит уведомление, чтобы не подключаться напрасно.`,
  // Begins like `countedOk`, with the same capital in the neutral form for want of a pronoun.
  addedCountedOk: (sienne) =>
    `${sienne ? 'Ваш пропуск' : 'Пропуск'} записан. Этот урок не будет отработан. Преподаватель получит уведомление, чтобы не подключаться напрасно.`,
  pickSlot: 'Выберите свободное время в расписании преподавателя',
  // The colon spares the date the genitive that would otherwise follow "не позднее", so it can be
  // inserted as it was formatted.
  limitHint: (date) =>
    `Не позднее: ${date} (конец вашей сессии). Даты уроков должны идти по порядку, перенос на более поздний срок невозможен.`,
  selected: 'Выбрано:',
  computingDate: 'Расчёт даты…',
  cannotComputeEnd: 'Не удалось рассчитать дату окончания сессии.',
  proposedDate: 'Предлагаемая дата:',
  officeWillConfirm: 'Офис получит уведомление и подтвердит.',
  sendRequest: 'Отправить запрос',
  requestSentOk: 'Запрос отправлен. Урок ожидает подтверждения офиса.',
  requestAcceptedOk: 'Запрос принят: урок перенесён.',
  genericError: 'Ошибка',
};

/**
 * These texts address the reader informally, with "tú", where the French ones say "vous". New
 * texts should keep to that, including the verb forms.
 */
const es: Textes = {
  titleDeclare: 'Comunicar una ausencia',
  titleTeacherAbsent: 'Clase añadida (ausencia del profesor)',
  titleReschedule: 'Solicitar una recuperación',
  titleEndOfSession: 'Pasar al final de la sesión',
  titleWho: '¿Quién faltará?',
  all: 'Todos',
  // "Tu" and "La" fit the same feminine noun, so the participles later in the sentence agree in
  // both cases.
  chooseIntro: (sienne) =>
    `${sienne ? 'Tu' : 'La'} ausencia quedará registrada y la clase marcada como «pendiente de confirmación». Después elige cómo recuperar esta clase:`,
  sharedMoved: 'Esta clase es compartida: se cambiará de fecha para todos los alumnos.',
  sharedLost: 'Esta clase es compartida: los demás alumnos también la pierden.',
  quotaLabel: 'Cupo de ausencias',
  // As in French, the noun and the adjective both change with the number.
  remaining: (n) => `${n} ausencia${s(n)} restante${s(n)}`,
  // The first value names the lesson itself, not the act of adding it, so the two phrases are not
  // word-for-word translations of the French.
  pendingAlreadyMode: (finDeSession) =>
    `Ya tienes una solicitud de cambio pendiente (${finDeSession ? 'clase al final de la sesión' : 'elección de un horario'}).`,
  pendingWaitLong:
    'Espera la respuesta de la secretaría: podrás hacer una nueva solicitud en cuanto esta se acepte o se rechace.',
  pendingAlready: 'Ya tienes una solicitud de cambio pendiente.',
  pendingWait: 'Espera la respuesta de la secretaría.',
  opt1: 'Solicitar una recuperación',
  opt1Hint: 'Elegir un horario entre las disponibilidades del profesor. Sujeto a confirmación.',
  opt2: 'Añadir la clase al final de la sesión',
  opt2Hint: 'La fecha de fin se amplía automáticamente. Lo confirma la secretaría.',
  // "el" stands before the date, which must therefore not bring an article. The week begins with
  // its own "del" and is kept apart in brackets.
  teacherAbsentInfoHtml: (date, semaine) =>
    `Esta clase se <b>añadió automáticamente al final de la sesión</b> porque tu profesor estuvo ausente el ${date}. Si lo prefieres, puedes pasarla a <b>otro día de la misma semana</b> (${semaine}). Sin cupo ni preaviso: no es tu ausencia. La secretaría lo confirmará.`,
  chooseAnotherDay: 'Elegir otro día de esa semana',
  // The week continues the sentence after the comma with "del lunes … al domingo …".
  chooseAnotherDayHint: (semaine) => `Entre las disponibilidades del profesor, ${semaine}. Sujeto a confirmación.`,
  // Here too the week comes last and needs no word to introduce it.
  noneLeft: (semaine) => `No queda ningún horario libre ${semaine}.`,
  cannotMakeupQuota: 'Esta ausencia no se puede recuperar, porque has superado tu cupo de recuperaciones.',
  cannotMakeup24h: 'Esta ausencia no se puede recuperar, porque no se ha respetado el preaviso mínimo de 24 horas.',
  cannotMakeupBoth:
    'Esta ausencia no se puede recuperar, porque has superado tu cupo de recuperaciones y no se ha respetado el preaviso mínimo de 24 horas.',
  // The ending follows the quota and not the absences used, because the participle belongs to the
  // allowed ones: with 1 used of 2 it is the 2 that decides.
  quotaExceededHtml: (used, quota) =>
    `Cupo de ausencias superado: <b>${used}</b> de <b>${quota}</b> permitida${s(quota)} en esta sesión.`,
  // Lower case, as the word stands in the middle of the sentence; the capitalised pair belongs to
  // the texts that begin with it.
  stillDeclareHtml: (sienne) =>
    `Aun así puedes comunicar ${sienne ? 'tu' : 'la'} ausencia: la clase <b>no se recuperará</b> y seguirá <b>contando</b> en la sesión. Se avisará automáticamente al profesor para que no se conecte en vano.`,
  reasonOptional: 'Motivo de la ausencia (opcional)',
  reasonOptionalShort: 'Motivo (opcional)',
  loseTitle: '¿Perder esta clase?',
  loseText: 'No se recuperará y seguirá contando en la sesión. Se avisa al profesor enseguida: no se puede deshacer.',
  notPlanned: 'Esta clase ya no está prevista.',
  begun: 'Esta clase ya ha empezado.',
  moved: 'Entretanto esta clase ha cambiado de horario:',
  declareNoMakeup: 'Comunicar una ausencia no recuperable',
  saving: 'Guardando…',
  declareAddedHint: 'Esta clase no se recuperará y seguirá contando en la sesión.',
  // The conditions in brackets are the same two as in the other languages, a notice of 24 hours
  // and the quota, and must stay in step with them.
  countedOk: (sienne) =>
    `${sienne ? 'Tu' : 'La'} ausencia ha quedado registrada. Sin embargo, esta clase no se podrá recuperar, porque no se han cumplido las condiciones (preaviso de 24 horas y/o cupo de ausencias superado). De todos modos se avisará al profesor para que no se conecte en vano.`,
  // Only the result is told, without conditions, since the reader has broken none by missing an
  // added lesson.
  addedCountedOk: (sienne) =>
    `${sienne ? 'Tu' : 'La'} ausencia ha quedado registrada. Esta clase no se recuperará. Se avisará al profesor para que no se conecte en vano.`,
  pickSlot: 'Elige un horario libre en la agenda del profesor',
  // The article before the date is fixed, so the value has to start with the day, as in "el 19 de
  // marzo".
  limitHint: (date) =>
    `Como muy tarde el ${date} (fin de tu sesión): las fechas de tus clases deben ser consecutivas. No es posible pasarla a más tarde.`,
  selected: 'Seleccionado:',
  computingDate: 'Calculando la fecha…',
  cannotComputeEnd: 'No se puede calcular la fecha de fin de la sesión.',
  proposedDate: 'Fecha propuesta:',
  officeWillConfirm: 'Se avisará a la secretaría para que lo confirme.',
  sendRequest: 'Enviar la solicitud',
  requestSentOk: 'Solicitud enviada. La clase está pendiente de confirmación por la secretaría.',
  requestAcceptedOk: 'Solicitud aceptada: la clase ha cambiado de fecha.',
  genericError: 'Error',
};

/**
 * The constants are named after the language codes, so the shorthand gives the right keys.
 * `Record` demands an entry for each `Langue`: a new language won't compile until it has its texts
 * here, and the week wording in `absence-quota.ts` asks for the same.
 */
export const textesDeclarationAbsence: Record<Langue, Textes> = { fr, en, ar, ru, es };
