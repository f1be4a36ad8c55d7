import { useId, type ReactNode } from 'react';
import { puce } from './classes';
import { useMarque } from './form';

interface Option<T> {
  valeur: T;
  texte: ReactNode;
  /** A small word below, such as "current". */
  detail?: string;
  ferme?: boolean;
  /** What the answer means; blue unless told. */
  ton?: keyof typeof CHOISIE;
}

interface Props<T> {
  libelle: string;
  /** Whose it is, where the same choice stands there several times; read out. */
  de?: string;
  /** Read out, but not drawn: where a heading says it already. */
  libelleCache?: boolean;
  options: readonly Option<T>[];
  valeur: T | null;
  changer: (valeur: T) => void;
  /** What `Formulaire` calls this choice in its `marques`. */
  name?: string;
  className?: string;
}

/** Two to four answers of a form as chips. For a choice out of many see `ChampListe`. */
export function Puces<T extends string | number>(props: Props<T>) {
  return <Choix {...props} rangee="flex flex-wrap gap-2" case={() => `${puce} flex-1`} />;
}

/** One choice out of a few in one frame: a number of lessons, keep or change, a length. */
export function Segments<T extends string | number>(props: Props<T>) {
  return (
    <Choix
      {...props}
      rangee={`flex flex-wrap rounded-control border border-edge bg-surface ${props.options.length > 6 ? 'max-[22rem]:-mx-4' : ''}`}
      case={() =>
        '-m-px flex min-h-11 flex-1 flex-col items-center justify-center rounded-control border border-transparent px-1 py-1 text-center text-sm text-muted has-checked:border-blue has-checked:bg-blue-soft has-checked:font-semibold has-checked:text-blue'
      }
    />
  );
}

const CHOISIE = {
  blue: 'has-checked:border-blue has-checked:bg-blue has-checked:text-white',
  emerald: 'has-checked:border-emerald-ink has-checked:bg-emerald-soft has-checked:text-emerald-ink',
  amber: 'has-checked:border-amber-ink has-checked:bg-amber-soft has-checked:text-amber-ink',
  rose: 'has-checked:border-rose-ink has-checked:bg-rose-soft has-checked:text-rose-ink',
};

/** Up to five short answers in a row: a mark, an attendance. A second tap takes the mark back, and gives null. */
export function Appreciation<T extends string | number>(
  props: Omit<Props<T>, 'changer'> & { changer: (valeur: T | null) => void },
) {
  return (
    <Choix
      {...props}
      retirer={() => props.changer(null)}
      rangee="flex flex-wrap gap-2 max-[22rem]:gap-1"
      case={({ ton = 'blue' }) =>
        `flex min-h-11 min-w-max flex-1 items-center justify-center rounded-control border border-line bg-surface px-2 text-sm font-semibold max-[22rem]:px-1 ${CHOISIE[ton]}`
      }
    />
  );
}

/** A few answers that need a sentence each, one below the other. */
export function ChoixDecrits<T extends string | number>(props: Props<T>) {
  return (
    <Choix
      {...props}
      rangee="flex flex-col gap-2"
      case={({ ton = 'blue' }) => `block rounded-card border border-line bg-surface px-4 py-3 ${CHOISIE[ton]}`}
    />
  );
}

const JOURS = Array.from({ length: 28 }, (_, i) => ({ valeur: i + 1, texte: i + 1 }));

/** A day that every month has: seven a row, fewer where letters are large. */
export function JourDuMois(props: Omit<Props<number>, 'options'>) {
  return (
    <Choix
      {...props}
      options={JOURS}
      rangee="grid grid-cols-[repeat(auto-fill,minmax(max(2.25rem,12.4%),1fr))] gap-1.5 max-[22rem]:gap-1"
      case={() =>
        `flex min-h-11 items-center justify-center rounded-control border border-line bg-surface text-sm font-semibold ${CHOISIE.blue}`
      }
    />
  );
}

interface ChoixProps<T> extends Props<T> {
  retirer?: () => void;
  rangee: string;
  case: (option: Option<T>) => string;
}

/** Radio buttons, unseen over what stands for them: the arrow keys, the names and the states are the web view's. */
function Choix<T extends string | number>(props: ChoixProps<T>) {
  const { libelle, de, libelleCache, options, valeur, changer, retirer, name, className = '' } = props;
  const id = useId();
  const marque = useMarque(name);
  return (
    <fieldset
      role="radiogroup"
      aria-label={de && `${libelle} — ${de}`}
      aria-invalid={marque || undefined}
      className={`group/choix min-w-0 ${className}`}
    >
      <legend className={libelleCache ? 'sr-only' : 'mb-1.5 text-sm font-semibold'}>{libelle}</legend>
      <div className={props.rangee}>
        {options.map((option) => (
          <label
            key={option.valeur}
            className={`relative outline-offset-2 outline-blue group-aria-invalid/choix:border-alert has-focus-visible:outline-3 has-disabled:opacity-50 ${props.case(option)}`}
          >
            <input
              type="radio"
              name={id}
              checked={option.valeur === valeur}
              disabled={option.ferme}
              onChange={() => changer(option.valeur)}
              onClick={() => option.valeur === valeur && retirer?.()}
              className="absolute inset-0 size-full cursor-pointer appearance-none"
            />
            {option.texte}
            {option.detail && <span className="text-xs font-normal">{option.detail}</span>}
          </label>
        ))}
      </div>
    </fieldset>
  );
}
