/*
 * Builds messages from the office, lessons with a withdrawn rating, testimonials and reports about
 * teachers, mostly for Inès. Each message is made as a pair, the text itself and its receipt by
 * her, and the pairs are then split into their two tables. Testimonials and reports cover several
 * states of handling, from waiting to refused, so their dates and handler columns must fit the
 * status.
 */
import type { Files } from './files';
import { lessonId, type PlanName } from './lessons';
import { person } from './people';
import { demoId, type Rows } from './rows';
import type { Times } from './times';

/** Lessons that nobody has rated yet. */
export const UNRATED: ReadonlySet<string> = new Set<PlanName>(['lecture-ines', 'sira-ines']);

/**
 * Pairs of title and body, used over and over for the older messages. "as const" keeps them as
 * pairs, so that both parts are known to be strings.
 */
const READ = [
  ['Examens de fin de trimestre', 'Les examens ont lieu **pendant le dernier cours** de la session.'],
  [
    'Nouveau manuel du niveau 3',
    'Votre professeur vous le présentera.\n\n- Il remplace le livret bleu.\n- Il est gratuit.',
  ],
  ["Vacances de l'institut", 'Les cours reprennent samedi.'],
  ['Changement d’heure', 'Vos cours gardent l’heure de Paris.'],
  ['Rappel sur les absences', 'Prévenez-nous au moins 24 heures avant le cours.'],
] as const;

/** What Inès reads from the office, and what she tells it. */
export function feedbackRows(times: Times, files: Files): Rows {
  // The name ties the two rows together: the receipt's message_id repeats the id of the message. A
  // message is read at 9 on the day after it was sent, so "read" only suits one sent at least two
  // days ago if that time has to lie in the past.
  const message = (name: string, days: number, read: boolean, title: string, body: string, image_url?: string) => ({
    row: {
      id: demoId(`annonce ${name}`),
      title,
      body,
      image_url,
      audience: 'student',
      lang: 'fr',
      sent_at: times.at(days, 18),
    },
    recipient: {
      id: demoId(`annonce ${name} pour Inès`),
      message_id: demoId(`annonce ${name}`),
      user_id: person('ines'),
      read_at: read ? times.at(days + 1, 9) : null,
      created_at: times.at(days, 18),
    },
  });
  // One unread message with a picture, then 30 read ones, six days apart: the first was sent 3
  // days ago and the last 177. The index serves as name and keeps their ids apart, though the
  // texts repeat after five.
  const messages = [
    message(
      'marché',
      -1,
      false,
      'Une sortie au marché',
      'Les élèves de Nantes se retrouvent **samedi à 10 h** pour faire le marché en arabe.\n\n- Préparez les mots de cette feuille.\n- Les enfants viennent avec un parent.',
      files['photo-marche'],
    ),
    ...Array.from({ length: 30 }, (_, i) =>
      message(`${i}`, -3 - i * 6, true, READ[i % READ.length]![0], READ[i % READ.length]![1]),
    ),
  ];
  // Spread first in each testimonial, so an entry can overrule it: the one still pending sets its
  // reviewer back to null.
  const testimonial = { consent: true, reviewed_by: person('salma') };
  // The student is the same in all three reports; the lesson, type and status differ.
  const report = { student_id: person('ines') };
  // Messages stand before their receipts, which name them. Of the reports, the pending one has no
  // handler, while the handled and the dismissed one carry who, when and why, each a day after it
  // was made.
  return {
    info_messages: messages.map(({ row }) => row),
    info_message_recipients: messages.map(({ recipient }) => recipient),
    avis_annules: [{ course_id: lessonId('sira-ines', '0/-1'), student_id: person('ines') }],
    student_testimonials: [
      {
        ...testimonial,
        id: demoId('témoignage d’Inès'),
        user_id: person('ines'),
        author_name: 'Inès M.',
        location: 'France · Nantes',
        title: 'Très bien',
        quote: 'C’est très bien, je recommande.',
        gender: 'female',
        rating: 4,
        status: 'rejected',
        reviewed_at: times.at(-4, 10),
        admin_note: 'Pouvez-vous dire ce que vous avez appris ?',
        created_at: times.at(-6, 10),
      },
      {
        ...testimonial,
        id: demoId('témoignage de Karim'),
        user_id: person('karim'),
        author_name: 'Karim',
        quote: 'J’ai repris le Coran à quarante ans : mon professeur avance à mon rythme.',
        gender: 'male',
        status: 'pending',
        reviewed_by: null,
        created_at: times.at(-1, 10),
      },
    ],
    course_reports: [
      {
        ...report,
        id: demoId('retard signalé par Inès'),
        course_id: lessonId('lecture-ines', '0/-1'),
        type: 'teacher_late',
        late_minutes: 15,
        comment: 'Le professeur est arrivé à 11h15.',
        status: 'pending',
        created_at: times.at(-2, 13),
      },
      {
        ...report,
        id: demoId('absence signalée par Inès'),
        course_id: lessonId('coran-ines', '0/-2'),
        type: 'teacher_absent',
        status: 'handled',
        handled_by: person('salma'),
        handled_at: times.at(-12, 9),
        handled_note: 'Le cours est reporté à la fin de la session.',
        created_at: times.at(-13, 12),
      },
      {
        ...report,
        id: demoId('signalement rejeté d’Inès'),
        course_id: lessonId('arabe-ines', '0/-2'),
        type: 'teacher_late',
        status: 'dismissed',
        handled_by: person('salma'),
        handled_at: times.at(-11, 9),
        handled_note: 'La classe était ouverte à l’heure.',
        created_at: times.at(-12, 12),
      },
    ],
  };
}
