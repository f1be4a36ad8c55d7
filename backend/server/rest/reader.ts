import { unreadable } from './refusals';

const UNQUOTED_NAME = /(?:[\p{L}\p{N}_ $]|-(?!>))+/uy;
const UNQUOTED_KEY = /(?:[^-:.,>()"]|-(?!>))+/uy;
const QUOTED = /"((?:[^"\\]|\\.)*)"/sy;
/** A quoted value ends where the next begins; quotes elsewhere are part of the value. */
const QUOTED_VALUE = /"((?:[^"\\]|\\.)*)"(?=[,)])/sy;

const DEEPEST = 8;

/** Reads a text of the query language from the left. */
export class Reader {
  #at = 0;
  #depth = 0;

  constructor(
    readonly text: string,
    readonly subject: string,
  ) {}

  /** Moves past what the pattern (sticky) finds here; gives its first group, else all of it. */
  match(pattern: RegExp): string | null {
    pattern.lastIndex = this.#at;
    const found = pattern.exec(this.text);
    if (!found) return null;
    this.#at = pattern.lastIndex;
    return found[1] ?? found[0];
  }

  take(text: string): boolean {
    const here = this.text.startsWith(text, this.#at);
    if (here) this.#at += text.length;
    return here;
  }

  expect(text: string) {
    if (!this.take(text)) this.fail(`"${text}"`);
  }

  end() {
    if (this.#at < this.text.length) this.fail('end of input');
  }

  fail(expected: string): never {
    const next = this.text.slice(this.#at, this.#at + 1);
    throw unreadable(
      `"failed to parse ${this.subject} (${this.text})" (line 1, column ${this.#at + 1})`,
      `unexpected ${next ? `"${next}"` : 'end of input'} expecting ${expected}`,
    );
  }

  /** One or more, with commas between. */
  list<T>(read: () => T): T[] {
    // Each level becomes one of the statement, and the database bears only so many.
    if (++this.#depth > DEEPEST) this.fail('fewer levels');
    const items = [read()];
    while (this.take(',')) items.push(read());
    this.#depth -= 1;
    return items;
  }

  name(): string {
    return this.#quoted(QUOTED) ?? this.match(UNQUOTED_NAME)?.trim() ?? this.fail('field name (* or [a..z0..9_$])');
  }

  jsonKey(): string {
    return this.#quoted(QUOTED) ?? this.match(UNQUOTED_KEY) ?? this.fail('a key or an index');
  }

  /** A value of `in.(…)`. */
  listValue(): string {
    return this.#quoted(QUOTED_VALUE) ?? this.match(/[^,)]*/y)!;
  }

  /** A value inside `or=(…)`: also `{a,b}` as it stands. */
  element(): string {
    return this.#quoted(QUOTED_VALUE) ?? this.match(/\{[^{}]*\}/y) ?? this.match(/[^,)]*/y)!;
  }

  rest(): string {
    return this.match(/.*/sy)!;
  }

  #quoted(pattern: RegExp): string | null {
    return this.match(pattern)?.replace(/\\(.)/gs, '$1') ?? null;
  }
}
