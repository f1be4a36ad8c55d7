import type { Rule } from './forms';

/** The office's warning after repeated absences, one paragraph a row. */
export const AVERTISSEMENT_ABSENCES: readonly Rule[] = [
  [
    'Nous avons constaté plusieurs absences à vos cours.',
    'We have noticed several absences from your lessons.',
    'لاحظنا عدة غيابات عن دروسك.',
    'Мы заметили несколько пропусков ваших уроков.',
    'Hemos constatado varias ausencias en tus clases.',
  ],
  [
    'Nous vous rappelons que toute absence doit impérativement être signalée et justifiée dans les meilleurs délais.',
    'Please remember that any absence must be reported and justified as soon as possible.',
    'نذكّرك بأن أي غياب يجب الإبلاغ عنه وتبريره في أقرب الآجال.',
    'Напоминаем, что о любом отсутствии необходимо сообщать и подтверждать его причину как можно скорее.',
    'Te recordamos que toda ausencia debe avisarse y justificarse lo antes posible.',
  ],
  [
    'Merci de nous indiquer la raison de vos absences afin que nous puissions assurer un bon suivi de votre formation.',
    'Please let us know the reason for your absences so that we can follow your progress properly.',
    'يرجى إخبارنا بسبب غياباتك حتى نتمكن من متابعة تكوينك على نحو جيد.',
    'Пожалуйста, сообщите нам причину ваших пропусков, чтобы мы могли правильно сопровождать ваше обучение.',
    'Indícanos el motivo de tus ausencias para que podamos hacer un buen seguimiento de tu formación.',
  ],
  [
    "Si vous rencontrez une difficulté particulière, n'hésitez pas à nous en informer afin que nous puissions trouver une solution adaptée.",
    'If you are facing a particular difficulty, do not hesitate to tell us so that we can find a suitable solution.',
    'إن واجهتك صعوبة خاصة، فلا تتردد في إعلامنا حتى نجد حلًا مناسبًا.',
    'Если у вас возникли какие-либо трудности, не стесняйтесь сообщить нам, чтобы мы нашли подходящее решение.',
    'Si tienes alguna dificultad particular, no dudes en decírnoslo para que podamos encontrar una solución adecuada.',
  ],
  [
    'Nous vous remercions de votre retour dans les plus brefs délais.',
    'Thank you for getting back to us as soon as possible.',
    'نشكرك على ردك في أقرب وقت.',
    'Благодарим вас за скорый ответ.',
    'Gracias por responder lo antes posible.',
  ],
];
