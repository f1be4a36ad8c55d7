/*
 * Pins down, case by case, who may ask for something in a session's name and which learners an
 * absence may concern. Both tables call pure functions with plain names as ids, so they need no
 * backend and their rows are independent.
 */
import { expect, it } from 'vitest';
import { askerOf, maybeAway } from './asker';

it.each([
  ['alone, the student', {}, ['adam'], 'adam'],
  ['a parent asks for the child, also when paying', { payer_student_id: 'nadia' }, ['nadia', 'adam'], 'adam'],
  ['whoever pays for somebody else', { payer_student_id: 'omar' }, ['omar'], 'omar'],
  ['and nobody else', { payer_student_id: 'omar' }, ['lina'], null],
  ['in a pair, who pays', { payer_student_id: 'lina', mode: 'binome' }, ['lina'], 'lina'],
  ['not the other', { payer_student_id: 'lina', mode: 'binome' }, ['adam'], null],
  ['a parent who pays for it', { payer_student_id: 'nadia', mode: 'binome' }, ['nadia', 'adam'], 'nadia'],
  ['in a group, the main student pays where nobody else does', { mode: 'groupe' }, ['adam'], 'adam'],
])('decides on a session: %s', (_case, session, people, asker) => {
  // Each row overrides a session of adam alone. Without payer_student_id the student counts as the
  // payer, as in the group row.
  expect(askerOf({ student_id: 'adam', ...session }, people)).toBe(asker);
});

const PAIRE = ['adam', 'lina'];
const GROUPE = ['sarah', 'youssef', 'rayan'];

// Columns: the learners, the people the user acts for with the user first, the open space, and the
// expected ids. With nadia first, space 'lina' gives lina alone, while space 'nadia' names no
// child and gives both of the pair.
it.each([
  ['who learns alone', ['adam'], ['adam'], 'adam', ['adam']],
  ['who learns with others, also where all pay for one', GROUPE, ['sarah'], 'sarah', ['sarah']],
  ['the child whose space is open', PAIRE, ['nadia', 'adam', 'lina'], 'lina', ['lina']],
  ['in the own space one of the children, who doesn’t say which', PAIRE, ['nadia', 'adam', 'lina'], 'nadia', PAIRE],
  ['the only one of them who learns there', [...PAIRE, 'rayan'], ['yasmine', 'rayan'], 'yasmine', ['rayan']],
  [
    'a father who learns with his son, either',
    ['youssef', 'ilyes'],
    ['youssef', 'ilyes'],
    'youssef',
    ['youssef', 'ilyes'],
  ],
  ['for who only pays, the one who learns', ['sarah'], ['karim'], 'karim', ['sarah']],
  ['or any of a group', GROUPE, ['karim'], 'karim', GROUPE],
])('may be away: %s', (_cas, eleves, personnes, espace, attendu) => {
  const ids = (qui: readonly { id: string }[]) => qui.map(({ id }) => id);
  expect(
    ids(
      maybeAway(
        eleves.map((id) => ({ id })),
        personnes,
        espace,
      ),
    ),
  ).toEqual(attendu);
});
