const REPRISE_MS = 3_000;

/** For code that nothing can stand in for: on a bad network it is asked for until it comes. */
export function sansRelache<M>(importer: () => Promise<M>): () => Promise<M> {
  const charger = (): Promise<M> =>
    importer().catch(() => new Promise((suite) => setTimeout(suite, REPRISE_MS)).then(charger));
  return charger;
}
