/*
 * Checks title translation against exact results, one title and language per row. A recognised
 * title loses its outer spaces, whereas an unknown one, or one read in French, comes back
 * untouched, spaces included.
 */
import { expect, it } from 'vitest';
import { messageExamenPrevu } from '../exams';
import { traduireTitreNotification } from './titles';

// The first two rows show that one title may have an Arabic wording and stay French in English.
// '18 h 30' with spaces isn't recognised as an hour, so that reminder stays French as a whole.
it.each([
  ['Nouveau devoir reçu', 'ar', '📚 واجب جديد مُستلم'],
  ['Nouveau devoir reçu', 'en', 'Nouveau devoir reçu'],
  [' Nouveau devoir ', 'es', 'Nuevos deberes'],
  [' Titre inconnu ', 'es', ' Titre inconnu '],
  [' Nouveau devoir ', 'fr', ' Nouveau devoir '],
  ['🔔 Rappel : cours demain à 18:30', 'en', '🔔 Reminder: class tomorrow at 18:30'],
  ['🔔 Rappel : cours demain à 18:30 avec Mariam', 'ru', '🔔 Напоминание: урок завтра в 18:30 с Mariam'],
  ['🔔 Rappel : cours demain à 18 h 30', 'en', '🔔 Rappel : cours demain à 18 h 30'],
  ['📖 Nouveau suivi de cours — COURS', 'ru', '📖 Новый отчёт об уроке — урок'],
  ['📖 Nouveau suivi de cours — Coran', 'es', '📖 Nuevo seguimiento de clase — Corán'],
  ['📩 Deux absences consécutives', 'en', '📩 Two consecutive absences'],
  ['⏰ Cours dans 2 h : Tajwid à 14:00', 'ru', '⏰ Урок через 2 ч: таджвид в 14:00'],
  ['Examen prévu au prochain cours', 'ar', messageExamenPrevu('', 'ar').titre],
  [
    'Absence du professeur — votre cours de Coran du lundi 1er mars à 14h00',
    'en',
    "Teacher's absence — your Quran lesson of Monday 1 March at 14:00",
  ],
])('"%s" in %s', (titre, lang, attendu) => {
  expect(traduireTitreNotification(titre, lang)).toBe(attendu);
});
