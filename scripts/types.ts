/*
 * Writes the table types, headed by the schema's hashes that `check-types.mjs` later compares.
 */
import { writeFileSync } from 'node:fs';
import { clientTypes } from '../backend/schema/client-types';
import { schemaState, TYPES } from './schema-state.mjs';

writeFileSync(TYPES, schemaState() + (await clientTypes()));
