/** Spelt out, so that the compiler's messages name columns. */
type Flat<T> = { [Name in keyof T]: T[Name] };

/** A table; `Filled` are the columns that may be left out of a new row. */
export interface Table<Given, Filled, Keys> {
  Row: Flat<Given & Filled>;
  Insert: Flat<Given & Partial<Filled>>;
  Update: Flat<Partial<Given & Filled>>;
  Relationships: Keys;
}

/** A foreign key. `OneEach`: no two rows name the same target. */
export interface Key<
  Name extends string,
  Columns extends string[],
  Target extends string,
  TargetColumns extends string[],
  OneEach extends boolean,
> {
  foreignKeyName: Name;
  columns: Columns;
  isOneToOne: OneEach;
  referencedRelation: Target;
  referencedColumns: TargetColumns;
}

type Unselected<T> = Extract<T extends (infer One)[] ? One : T, { error: true }>;

/** For a query that gives T: doesn't compile when its select names what isn't there, even if nobody reads the rows. */
export type Selected<T> = [Unselected<T>] extends [never] ? unknown : Unselected<T>;
