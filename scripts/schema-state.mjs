import { createHash } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { root } from './install.mjs';

export const TYPES = join(root, 'src/core/client/database.ts');

/** A line for each file of the schema, so that changes of two files meet without a conflict. */
export function schemaState() {
  const folder = join(root, 'backend/schema');
  const hashOf = (name) =>
    createHash('sha256')
      .update(readFileSync(join(folder, name)))
      .digest('hex')
      .slice(0, 12);
  const names = readdirSync(folder).filter((name) => name.endsWith('.sql'));
  return names
    .sort()
    .map((name) => `// ${name} ${hashOf(name)}\n`)
    .join('');
}
