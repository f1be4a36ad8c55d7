import type { Rule } from './forms';

/** Lessons: moved, missed, made up, reported. */
export const CORPS_COURS: readonly Rule[] = [
  [
    'Votre cours de {matiere} ({date}) vient de se terminer. Votre évaluation nous aide à maintenir un enseignement de qualité.',
    'Your {matiere} class ({date}) just ended. Your feedback helps us keep the teaching quality high.',
    'انتهى للتو درس {matiere} ({date}). تقييمك يساعدنا على الحفاظ على جودة التعليم.',
    'Ваш урок ({matiere}, {date}) только что закончился. Ваша оценка помогает нам поддерживать качество обучения.',
    'Tu clase de {matiere} ({date}) acaba de terminar. Tu valoración nos ayuda a mantener la calidad de la enseñanza.',
  ],
  [
    '{n:number} cours effectué⟨s⟩⟨ · {comptes}⟩ · {m:number} cours prévu⟨s⟩ la semaine prochaine',
    '{n} [lesson|lessons] completed⟨2: · {comptes}⟩ · {m} [lesson|lessons] planned next week',
    '{n} درس منجز⟨2: · {comptes}⟩ · {m} درس مبرمج الأسبوع القادم',
    'Проведено уроков: {n}⟨2: · {comptes}⟩ · запланировано на следующую неделю: {m}',
    '{n} [clase realizada|clases realizadas]⟨2: · {comptes}⟩ · {m} [clase prevista|clases previstas] la próxima semana',
  ],
  [
    'Ton cours a été reprogrammé : {date}.',
    'Your lesson has been rescheduled: {date}.',
    'أُعيدت برمجة درسك: {date}.',
    'Ваш урок перенесён: {date}.',
    'Tu clase ha sido reprogramada: {date}.',
  ],
  [
    'Un de vos cours a été reporté suite à une absence du professeur validée par le bureau. Vous pouvez demander un rattrapage depuis votre espace.',
    "One of your lessons has been postponed because of a teacher's absence confirmed by the office. You can request a make-up lesson from your account.",
    'أُجّل أحد دروسك بسبب غياب الأستاذ الذي أكّده المكتب. يمكنك طلب درس تعويضي من حسابك.',
    'Один из ваших уроков перенесён из-за отсутствия преподавателя, подтверждённого офисом. Вы можете запросить отработку в своём аккаунте.',
    'Una de tus clases se ha aplazado por una ausencia del profesor confirmada por la secretaría. Puedes pedir una recuperación desde tu cuenta.',
  ],
  [
    'Ton absence a été enregistrée (cours non rattrapé).',
    'Your absence has been recorded (lesson not made up).',
    'سُجّل غيابك (درس غير معوَّض).',
    'Ваше отсутствие отмечено (урок без отработки).',
    'Tu ausencia ha quedado registrada (clase no recuperada).',
  ],
  [
    'Professeur absent le {date} ({matiere}). Le cours est ajouté en fin de session⟨ ({remplacement})⟩. Vous pouvez le reporter à un autre jour de la même semaine depuis votre espace.',
    'Teacher absent on {date} ({matiere}). The lesson is added at the end of the session⟨ ({remplacement:date})⟩. You can move it to another day of the same week from your account.',
    'الأستاذ غائب يوم {date} ({matiere}). أُضيف الدرس في نهاية الجلسة⟨ ({remplacement:date})⟩. يمكنك نقله إلى يوم آخر من نفس الأسبوع من حسابك.',
    'Преподаватель отсутствует {date} ({matiere}). Урок добавлен в конец сессии⟨ ({remplacement:date})⟩. Вы можете перенести его на другой день той же недели в своём аккаунте.',
    'Profesor ausente el {date} ({matiere}). La clase se añade al final de la sesión⟨ ({remplacement:date})⟩. Puedes pasarla a otro día de la misma semana desde tu cuenta.',
  ],
  [
    "Sur les {n:number} cours prévus de votre session⟨ de {matiere}⟩, vous avez été absent(e) sans prévenir le bureau à {k:number} cours ({taux} %). Merci de prévenir le bureau avant chaque absence : c'est la condition pour qu'un cours puisse être rattrapé.",
    'Out of the {n} planned lessons of your {matiere:session}, you were absent without informing the office {k} times ({taux} %). Please inform the office before every absence: it is the condition for a lesson to be made up.',
    'من أصل {n} حصة مقررة في {matiere:session}، تغيّبتم دون إشعار المكتب {k} مرة ({taux} ٪). يرجى إشعار المكتب قبل كل غياب: هذا شرط تعويض الحصة.',
    'Из {n} запланированных уроков вашей сессии⟨ ({matiere})⟩ вы отсутствовали без предупреждения офиса {k} раз ({taux} %). Пожалуйста, предупреждайте офис перед каждым пропуском: это условие для отработки урока.',
    'De las {n} clases previstas de tu {matiere:session}, has faltado sin avisar a la secretaría en {k} clases ({taux} %). Avisa a la secretaría antes de cada ausencia: es la condición para que una clase pueda recuperarse.',
  ],
  [
    'Une absence non signalée au moins 24 heures avant le cours est décomptée : le cours est perdu et ne peut pas être rattrapé.',
    'An absence not reported at least 24 hours before the lesson is counted: the lesson is lost and cannot be made up.',
    'الغياب الذي لا يُبلَّغ عنه قبل الدرس بـ24 ساعة على الأقل يُحتسب: يضيع الدرس ولا يمكن تعويضه.',
    'Пропуск, о котором не сообщили хотя бы за 24 часа до урока, засчитывается: урок сгорает и не может быть отработан.',
    'Una ausencia no avisada al menos 24 horas antes de la clase se descuenta: la clase se pierde y no se puede recuperar.',
  ],
  [
    'Votre cours de rattrapage a lieu le {date} (heure de Paris).⟨ — {suite:lines}⟩',
    'Your make-up lesson takes place on {date} (Paris time).⟨ — {suite}⟩',
    'درسك التعويضي يوم {date} (بتوقيت باريس).⟨ — {suite}⟩',
    'Ваша отработка состоится {date} (по парижскому времени).⟨ — {suite}⟩',
    'Tu clase de recuperación tiene lugar el {date} (hora de París).⟨ — {suite}⟩',
  ],
  [
    '{professeur} a renseigné le suivi du cours du {date}.',
    '{professeur} filled in the report for the lesson of {date}.',
    'دوّن {professeur} متابعة درس {date}.',
    '{professeur} заполнил(а) отчёт об уроке {date}.',
    '{professeur} ha rellenado el seguimiento de la clase del {date}.',
  ],
];
