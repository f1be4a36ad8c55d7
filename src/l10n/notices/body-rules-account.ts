import type { Rule } from './forms';

/** The account: testimonials, certificates, the evaluation test, inactivity. */
export const CORPS_COMPTE: readonly Rule[] = [
  [
    "Tu suis des cours avec nous depuis un moment : partage ton expérience, ton témoignage aidera d'autres élèves.",
    'You have been taking lessons with us for a while: share your experience, your testimonial will help other students.',
    'أنت تتابع الدروس معنا منذ مدة: شارك تجربتك، فشهادتك ستساعد طلابًا آخرين.',
    'Вы уже давно занимаетесь с нами: поделитесь впечатлениями, ваш отзыв поможет другим ученикам.',
    'Llevas un tiempo tomando clases con nosotros: comparte tu experiencia, tu testimonio ayudará a otros alumnos.',
  ],
  [
    'Votre session⟨ de {matiere}⟩ vient de se terminer. Si vous êtes satisfait(e), partagez votre expérience en quelques instants.',
    'Your {matiere:session} just ended. If you are satisfied, share your experience in a few moments.',
    'انتهت للتو {matiere:session}. إن كنت راضيًا، شارك تجربتك في لحظات.',
    'Ваша {matiere:session} только что завершилась. Если вы довольны, поделитесь впечатлениями.',
    'Tu sesión⟨ de {matiere}⟩ acaba de terminar. Si estás satisfecho/a, comparte tu experiencia en unos instantes.',
  ],
  [
    "Merci pour votre confiance : votre témoignage est maintenant visible sur le site de l'institut.",
    "Thank you for your trust: your testimonial is now visible on the institute's website.",
    'شكرًا على ثقتك: شهادتك ظاهرة الآن على موقع المعهد.',
    'Спасибо за доверие: ваш отзыв теперь опубликован на сайте института.',
    'Gracias por tu confianza: tu testimonio ya está visible en la web del instituto.',
  ],
  [
    'Attestation n° {numero:word}. Ouvrez « Mes attestations » pour la consulter et la télécharger.',
    'Certificate no. {numero}. Open “My certificates” to view and download it.',
    'الشهادة رقم {numero}. افتح «شهاداتي» لعرضها وتنزيلها.',
    'Справка № {numero}. Откройте «Мои справки», чтобы посмотреть и скачать её.',
    'Certificado n.º {numero}. Abre «Mis certificados» para consultarlo y descargarlo.',
  ],
  [
    "Envoyez votre test d'évaluation depuis « Mon test d'évaluation ». Passé ce délai, votre créneau sera libéré pour d'autres élèves (vous pourrez en choisir un autre après avoir envoyé le test).",
    'Send your evaluation test from “My evaluation test”. After this time, your slot will be released to other students (you can choose another one once you have sent the test).',
    'أرسل اختبارك من «اختبار تحديد مستواي». بعد هذه المهلة، سيُتاح موعدك لطلاب آخرين (يمكنك اختيار موعد آخر بعد إرسال الاختبار).',
    'Отправьте оценочный тест в разделе «Мой оценочный тест». По истечении этого срока ваше время станет доступно другим ученикам (вы сможете выбрать другое после отправки теста).',
    'Envía tu prueba de nivel desde «Mi prueba de nivel». Pasado este plazo, tu horario quedará libre para otros alumnos (podrás elegir otro después de enviar la prueba).',
  ],
  [
    "Nous n'avons pas reçu votre test d'évaluation dans les délais : votre créneau a été libéré. Votre inscription reste valable — envoyez votre test, puis choisissez un nouveau créneau (ou le même s'il est encore libre).",
    'We did not receive your evaluation test in time: your slot has been released. Your registration is still valid — send your test, then choose a new slot (or the same one if it is still free).',
    'لم نستلم اختبار تحديد مستواك في الموعد المحدد: أُتيح موعدك لغيرك. لا يزال تسجيلك ساريًا — أرسل اختبارك ثم اختر موعدًا جديدًا (أو الموعد نفسه إن كان لا يزال شاغرًا).',
    'Мы не получили ваш оценочный тест в срок: ваше время освобождено. Ваша запись остаётся в силе — отправьте тест, затем выберите новое время (или прежнее, если оно ещё свободно).',
    'No hemos recibido tu prueba de nivel a tiempo: tu horario ha quedado libre. Tu inscripción sigue siendo válida — envía la prueba y después elige un nuevo horario (o el mismo si sigue libre).',
  ],
  [
    "Après examen, votre témoignage n'a pas été retenu pour publication. Vous pouvez le modifier et le soumettre à nouveau.",
    'After review, your testimonial was not selected for publication. You can edit it and submit it again.',
    'بعد المراجعة، لم تُعتمد شهادتك للنشر. يمكنك تعديلها وإرسالها من جديد.',
    'После проверки ваш отзыв не был выбран для публикации. Вы можете изменить его и отправить снова.',
    'Tras revisarlo, tu testimonio no ha sido seleccionado para su publicación. Puedes modificarlo y enviarlo de nuevo.',
  ],
  [
    "Compte inactif depuis plus d'un an. Réservez une session avant le {date} pour le conserver — se connecter ne suffit pas.",
    'Account inactive for more than a year. Book a session before {date} to keep it — logging in is not enough.',
    'الحساب غير نشط منذ أكثر من سنة. احجز جلسة قبل {date} للاحتفاظ به — تسجيل الدخول وحده لا يكفي.',
    'Аккаунт неактивен более года. Запишитесь на сессию до {date}, чтобы сохранить его — простого входа недостаточно.',
    'Cuenta inactiva desde hace más de un año. Reserva una sesión antes del {date} para conservarla — iniciar sesión no basta.',
  ],
];
