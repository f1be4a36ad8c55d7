import { demoDocuments } from '../demo/documents';
import { freshSchema } from '../server/open-database';

/** Before the tests (globalSetup of Vitest): each would otherwise wait for the first copy with its own time limit. */
export async function setup(): Promise<void> {
  await Promise.all([freshSchema(), demoDocuments()]);
}
