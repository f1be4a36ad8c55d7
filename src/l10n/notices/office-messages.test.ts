/*
 * Checks the translation of office messages line by line: known sentences change language, free
 * text stays, and the returned `lang` tells which language the result counts as. The cases cover
 * mixed apostrophes, reordered Arabic parts, untouched messages and a whole letter taken from the
 * rule tables themselves.
 */
import { expect, it } from 'vitest';
import { REGLES_CORPS_BUREAU, REGLES_TITRE_BUREAU, translateOfficeMessage } from './office-messages';

const texte = (...lignes: string[]) => lignes.join('\n');

it('translates the lines that it knows and keeps the others', () => {
  const message = {
    id: 7,
    title: 'Vacances de l’institut',
    body: texte(
      'As salam alaykom,',
      '',
      'Votre cours du lundi 1er mars à 14h00 est reporté.',
      '  Texte libre. ',
      'Nous tenons à vous informer que, dû à la prière en Égypte, votre cours a été retardé de 15 minutes.',
      'Ancien horaire : aujourd’hui à 14h00',
      "L’équipe de l'Institut Nuvrel",
    ),
  };
  expect(translateOfficeMessage(message, 'fr', 'en')).toEqual({
    id: 7,
    lang: 'en',
    title: 'Institute holidays',
    body: texte(
      'As salam alaykom,',
      '',
      'Your lesson of Monday 1 March at 14:00 is postponed.',
      '  Texte libre. ',
      'We inform you that, because of the prayer in Egypt, your lesson has been delayed by 15 minutes.',
      'Previous time: aujourd’hui à 14h00',
      'The Nuvrel Institute team',
    ),
  });
  // Spanish has no office renderings, so even a message full of known lines comes back in French.
  expect(translateOfficeMessage(message, 'fr', 'es')).toEqual({ ...message, lang: 'fr' });
  expect(translateOfficeMessage(message, 'ar', 'ar')).toEqual({ ...message, lang: 'ar' });
});

it('puts the choice of a sentence where Arabic wants it', () => {
  const body =
    'Nous tenons à vous informer que, dû à la prière en Égypte, votre cours du mardi 4 mars a été avancé de 15 minutes.';
  expect(translateOfficeMessage({ title: '', body }, 'fr', 'ar').body).toBe(
    'نعلمكم بأنه بسبب الصلاة في مصر، تم تقديم حصتكم يوم الثلاثاء 4 مارس بمقدار 15 دقيقة.',
  );
});

it('leaves a message without a known line as it is, and in its own direction', () => {
  // The \r\n must survive: an untouched message is returned whole, not rejoined from its lines.
  const message = { title: 'Fermeture', body: 'Le bureau sera fermé.\r\nÀ lundi !' };
  expect(translateOfficeMessage(message, 'fr', 'ar')).toEqual({ ...message, lang: 'fr' });
});

it('translates the letter to a student who stops from its title to its signature', () => {
  // Relies on the letter's rules closing both tables: the last title and the last six body lines.
  // A rule appended after them breaks this selection.
  const [titre, ...corps] = [REGLES_TITRE_BUREAU.at(-1)!, ...REGLES_CORPS_BUREAU.slice(-6)];
  const lettre = translateOfficeMessage({ title: titre[0]!, body: corps.map(([fr]) => fr).join('\n') }, 'fr', 'ru');
  // Any line left in French would show Latin letters.
  expect(`${lettre.title}${lettre.body}`).not.toMatch(/[a-z]/i);
});
