/*
 * Fails when the hashes at the head of the written types differ from those of the schema now.
 */
import { readFileSync } from 'node:fs';
import { schemaState, TYPES } from './schema-state.mjs';

/**
 * The head ends at the first blank line; splitting there takes its last line break, which the
 * comparison puts back.
 */
const [written] = readFileSync(TYPES, 'utf8').split('\n\n');
if (`${written}\n` !== schemaState()) {
  console.error('backend/schema has changed since the types of its tables were written: run "npm run types".');
  process.exitCode = 1;
}
