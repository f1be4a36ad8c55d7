import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { TYPES } from '../../scripts/schema-state.mjs';
import { clientTypes } from './client-types';

/** In any order: two changes of the schema may have met in the file. */
const linesOf = (text: string) =>
  text
    .split('\n')
    .filter((line) => line && !/^\/\/ .*\.sql /.test(line))
    .sort();

it('the client knows the tables as they are; if not, "npm run types" writes it down', async () => {
  expect(linesOf(readFileSync(TYPES, 'utf8'))).toEqual(linesOf(await clientTypes()));
});
