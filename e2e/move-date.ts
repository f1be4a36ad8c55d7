/** The clock of the page or process that runs this goes so many milliseconds ahead. A page has nothing but its lines. */
export function moveDate(ahead: number): void {
  const TrueDate = Date;
  const now = () => TrueDate.now() + ahead;
  globalThis.Date = new Proxy(TrueDate, {
    construct: (target, given: [], made) => Reflect.construct(target, given.length > 0 ? given : [now()], made) as Date,
    apply: () => new TrueDate(now()).toString(),
    get: (target, name) => (name === 'now' ? now : Reflect.get(target, name)),
  });
}
