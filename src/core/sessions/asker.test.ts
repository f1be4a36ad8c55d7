import { expect, it } from 'vitest';
import { askerOf } from './asker';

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
  expect(askerOf({ student_id: 'adam', ...session }, people)).toBe(asker);
});
