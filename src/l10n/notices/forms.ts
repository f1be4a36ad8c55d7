import { isoler } from '../direction';
import { LANGUES_APPLI, type Langue } from '../langue';

export type LangueTraduite = Exclude<Langue, 'fr'>;

/**
 * A stored French text and its renderings, in the order of `LANGUES_APPLI`.
 *
 * The French form: `{nom}` is a slot, a text on one line and as short as the rest allows; `{nom:kind}` one of another
 * kind (`KINDS`). `⟨a⟩` may be absent, `⟨a|b⟩` is one of the two.
 *
 * A rendering: `{nom}` is what the slot held, put into the language by the treatment of the same name if there is one,
 * `{nom:treatment}` by another. `[lesson|lessons]` agrees with the slot before it. `⟨a⟩` or `⟨a|b⟩` is decided by the
 * French form: the first there by the first here, and so on, or `⟨2:a⟩` by the second whatever its place.
 */
export type Rule = readonly string[];

/** What puts the content of a slot into the reader's language; an absent slot is "". */
export type Treatments = Record<string, (text: string, lang: LangueTraduite) => string>;

interface Kind {
  takes(character: string): boolean;
  least: 0 | 1;
  longest?: boolean;
}

const KINDS = {
  line: { takes: (c) => c !== '\n' && c !== '\r', least: 1 },
  lines: { takes: () => true, least: 1 },
  any: { takes: () => true, least: 0 },
  word: { takes: (c) => c.trim() !== '', least: 1, longest: true },
  number: { takes: (c) => c >= '0' && c <= '9', least: 1, longest: true },
} satisfies Record<string, Kind>;

/** A step of a form: fixed text, a slot, or a fork to one of several later steps. */
type Step = { fixed: string } | { slot: string; kind: Kind } | { to: number[]; part?: number };

interface Form {
  steps: Step[];
  /** How every text of the form begins, and the fixed texts that it always holds: most texts are told apart by them. */
  start: string;
  always: string[];
}

interface Match {
  slots: Record<string, string>;
  /** For each ⟨…⟩ of the French form, the rank of the alternative that stood. */
  parts: number[];
}

function compile(form: string): Form {
  const steps: Step[] = [];
  const always: string[] = [];
  const open: { fork: number[]; ends: number[][] }[] = [];
  let part = 0;
  for (const piece of form.split(/([⟨|⟩]|\{[^}]+\})/)) {
    if (piece === '⟨') {
      const fork = [steps.length + 1];
      steps.push({ to: fork, part: part++ });
      open.push({ fork, ends: [] });
    } else if (piece === '|') {
      // An alternative ends with a step to behind the "⟩", which is filled in there.
      const { fork, ends } = open.at(-1)!;
      const end: number[] = [];
      steps.push({ to: end });
      ends.push(end);
      fork.push(steps.length);
    } else if (piece === '⟩') {
      const { fork, ends } = open.pop()!;
      if (fork.length === 1) fork.push(steps.length);
      for (const end of ends) end.push(steps.length);
    } else if (piece.startsWith('{')) {
      const [slot = '', kind = 'line'] = piece.slice(1, -1).split(':');
      steps.push({ slot, kind: KINDS[kind as keyof typeof KINDS] });
    } else if (piece) {
      steps.push({ fixed: piece });
      if (open.length === 0) always.push(piece);
    }
  }
  return { steps, start: form.split(/[⟨{]/, 1)[0]!, always };
}

const compiled = new Map<string, Form>();

function formOf(source: string): Form {
  let form = compiled.get(source);
  if (!form) compiled.set(source, (form = compile(source)));
  return form;
}

/**
 * For each step, from which places of the text the steps from there on can take all that follows. Each step learns it
 * once, from the last to the first: a regular expression would try every way of sharing a long text among the slots.
 */
function placesOf(steps: Step[], text: string): Uint8Array[] {
  const length = text.length;
  const places = Array.from({ length: steps.length + 1 }, () => new Uint8Array(length + 2));
  places[steps.length]![length] = 1;
  for (let i = steps.length - 1; i >= 0; i--) {
    const step = steps[i]!;
    const here = places[i]!;
    const next = places[i + 1]!;
    if ('fixed' in step) {
      for (let p = text.indexOf(step.fixed); p >= 0; p = text.indexOf(step.fixed, p + 1)) {
        here[p] = next[p + step.fixed.length]!;
      }
    } else if ('to' in step) {
      for (const to of step.to) {
        const there = places[to]!;
        for (let p = 0; p <= length; p++) here[p]! |= there[p]!;
      }
    } else {
      const { takes, least } = step.kind;
      for (let p = length; p >= 0; p--) {
        if (least === 0 && next[p]) here[p] = 1;
        else if ((next[p + 1] || here[p + 1]) && takes(text.charAt(p))) here[p] = 1;
      }
    }
  }
  return places;
}

/** Reads a whole text by a French form. */
function read({ steps, start, always }: Form, text: string, typed: string): Match | null {
  if (!text.startsWith(start) || !always.every((fixed) => text.includes(fixed))) return null;
  const places = placesOf(steps, text);
  if (!places[0]![0]) return null;

  const match: Match = { slots: {}, parts: [] };
  let p = 0;
  for (let i = 0; i < steps.length;) {
    const step = steps[i]!;
    if ('to' in step) {
      const rank = step.to.findIndex((to) => places[to]![p]);
      if (step.part !== undefined) match.parts[step.part] = rank;
      i = step.to[rank]!;
      continue;
    }
    i++;
    if ('fixed' in step) {
      p += step.fixed.length;
      continue;
    }
    const { takes, least, longest } = step.kind;
    const next = places[i]!;
    let end = p + least;
    while (!next[end]) end++;
    for (let e = end + 1; longest && takes(text.charAt(e - 1)); e++) if (next[e]) end = e;
    match.slots[step.slot] = typed.slice(p, end);
    p = end;
  }
  return match;
}

/** English takes the plural above one. */
function accordEn(count: string | number, singular: string, plural: string): string {
  return Number(count) > 1 ? plural : singular;
}

/** Spanish takes the singular for exactly one. */
function accordEs(count: string | number, singular: string, plural: string): string {
  return Number(count) === 1 ? singular : plural;
}

function render(rendering: string, { slots, parts }: Match, lang: LangueTraduite, treatments: Treatments): string {
  const agree = lang === 'es' ? accordEs : accordEn;
  let part = 0;
  let last = '';
  return (
    rendering
      // The "|" of an agreement inside a part does not end an alternative.
      .replace(/⟨(?:(\d):)?([^⟩]*)⟩/g, (_, number: string | undefined, text: string) => {
        const rank = parts[number ? Number(number) - 1 : part++];
        return text.split(/\|(?![^[]*\])/)[rank ?? 1] ?? '';
      })
      .replace(
        /\{(\w+)(?::(\w+))?\}|\[([^|]*)\|([^\]]*)\]/g,
        (_, slot: string | undefined, treatment: string | undefined, singular: string, plural: string) => {
          if (!slot) return agree(last, singular, plural);
          last = slots[slot] ?? '';
          return isoler(treatments[treatment ?? slot]?.(last, lang) ?? last, lang);
        },
      )
  );
}

/**
 * The rendering of the first rule whose French form is the whole text, or null when none is.
 * `typed` is what to copy the slots from where `text` is a copy made to be compared.
 */
export function translate(
  rules: readonly Rule[],
  text: string,
  lang: LangueTraduite,
  treatments: Treatments = {},
  typed = text,
): string | null {
  for (const rule of rules) {
    const match = read(formOf(rule[0]!), text, typed);
    if (match) return render(rule[LANGUES_APPLI.indexOf(lang)]!, match, lang, treatments);
  }
  return null;
}

/** The text with the first place that has a rule's French form put into the language, or null when none has it. */
export function translateWithin([form, ...renderings]: Rule, text: string, lang: LangueTraduite): string | null {
  const match = read(formOf(`{before:any}${form}{after:any}`), text, text);
  if (!match) return null;
  const { before = '', after = '' } = match.slots;
  return before + render(renderings[LANGUES_APPLI.indexOf(lang) - 1]!, match, lang, {}) + after;
}
