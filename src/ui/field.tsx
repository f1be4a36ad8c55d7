import { ChevronDown, CircleAlert, Eye, EyeOff } from 'lucide-react';
import {
  useId,
  useRef,
  useState,
  type InputHTMLAttributes,
  type ReactNode,
  type SelectHTMLAttributes,
  type TextareaHTMLAttributes,
} from 'react';
import { chiffresLatins, decimalTape, entierTape } from '../core/text/digits';
import { useTextesAppli } from '../l10n/shell/langue-appli';
import { boutonIcone, champ } from './classes';
import { useMarque } from './form';

interface Commun {
  libelle: string;
  /** Read out, but not drawn: where a heading or the placeholder says it already. */
  libelleCache?: boolean;
  /** Below the field: how to fill it in. */
  aide?: string;
  /** In the hint's place: what is wrong. Where one sentence speaks of several fields, see `Formulaire`. */
  erreur?: string | null;
  /** Something is wrong with it that is said elsewhere, in the element with the id `decritPar`. */
  invalide?: boolean;
  decritPar?: string;
  /** In the field, before its value: a small word ("from"), or an icon. */
  avant?: ReactNode;
  /** In the field, after its value: a button that belongs to it. */
  apres?: ReactNode;
  /** What `Formulaire` calls this field in its `marques`. */
  name?: string;
  className?: string;
}

interface Attributs {
  id: string;
  className: string;
  'aria-invalid'?: true;
  'aria-describedby'?: string;
}

/** Where something stands beside the value, the frame is drawn round both. */
const autour = `${champ} flex flex-wrap items-center gap-x-1.5 outline-offset-2 outline-blue has-aria-invalid:border-alert has-focus-visible:outline-3 has-disabled:bg-neutral-soft`;
const dedans = 'min-h-11 w-full min-w-0 flex-1 basis-6 bg-transparent text-ink outline-none placeholder:text-muted';

function Cadre(props: Commun & { children: (attributs: Attributs) => ReactNode }) {
  const {
    libelle,
    libelleCache,
    aide,
    erreur,
    invalide,
    decritPar,
    avant,
    apres,
    name,
    className = '',
    children,
  } = props;
  const id = useId();
  const marque = useMarque(name);
  const note = erreur || aide;
  const dessine = children({
    id,
    className: avant || apres ? dedans : champ,
    'aria-invalid': erreur || invalide || marque ? true : undefined,
    'aria-describedby': note ? `${id}-note` : decritPar,
  });
  return (
    <div className={`flex min-w-0 flex-col gap-1.5 ${className}`}>
      <label htmlFor={id} className={libelleCache ? 'sr-only' : 'text-sm font-semibold'}>
        {libelle}
      </label>
      {avant || apres ? (
        <span className={autour}>
          {avant && (
            <span aria-hidden onClick={() => toucher(id)} className="text-sm whitespace-nowrap text-muted">
              {avant}
            </span>
          )}
          {dessine}
          {apres}
        </span>
      ) : (
        dessine
      )}
      {note && (
        <p id={`${id}-note`} className={`flex items-start gap-1.5 text-sm ${erreur ? 'text-alert' : 'text-muted'}`}>
          {erreur && <CircleAlert className="mt-px size-4" />}
          {note}
        </p>
      )}
    </div>
  );
}

/** A tap on the word before the value is one on the field. */
function toucher(id: string): void {
  const element = document.getElementById(id);
  element?.focus();
  if (element instanceof HTMLSelectElement) element.showPicker?.();
}

function separer<P extends Commun>(props: P) {
  const { libelle, libelleCache, aide, erreur, invalide, decritPar, avant, apres, name, className, ...reste } = props;
  return {
    commun: { libelle, libelleCache, aide, erreur, invalide, decritPar, avant, apres, name, className },
    reste,
  };
}

/**
 * A field of one line under its label: text, `email`, `tel`, `password`, `date`… A `number` and a `tel` take Arabic digits
 * too and give 0 to 9; a number with `inputMode="decimal"` also a point.
 */
export function Champ(props: Commun & InputHTMLAttributes<HTMLInputElement>) {
  const { commun, reste } = separer(props);
  const { type = 'text', dir = sensDuChamp(type, reste.value) } = reste;
  return (
    <Cadre {...commun}>
      {(attributs) =>
        type === 'number' ? (
          <ChampNombre {...reste} {...attributs} />
        ) : (
          <input
            {...reste}
            {...attributs}
            onChange={(e) => {
              if (type === 'tel') e.target.value = chiffresLatins(e.target.value);
              reste.onChange?.(e);
            }}
            dir={dir}
            className={`${attributs.className} ${dir === 'ltr' ? 'rtl:text-end' : ''}`}
          />
        )
      }
    </Cadre>
  );
}

/** A password, hidden until its eye is tapped. */
export function ChampMotDePasse(props: Commun & InputHTMLAttributes<HTMLInputElement>) {
  const t = useTextesAppli();
  const [visible, setVisible] = useState(false);
  const Oeil = visible ? EyeOff : Eye;
  return (
    <Champ
      {...props}
      type={visible ? 'text' : 'password'}
      dir="ltr"
      autoCapitalize="none"
      spellCheck={false}
      apres={
        <button
          type="button"
          aria-label={t.voirMotDePasse}
          aria-pressed={visible}
          onClick={() => setVisible(!visible)}
          className={`${boutonIcone} -me-3`}
        >
          <Oeil />
        </button>
      }
    />
  );
}

/** The web view's own number field refuses Arabic digits. */
function ChampNombre({ onChange, inputMode = 'numeric', ...reste }: InputHTMLAttributes<HTMLInputElement>) {
  const fini = useRef<string | null>(null);
  function lire(texte: string): string {
    if (inputMode === 'decimal') return decimalTape(texte);
    const lu = entierTape(texte, fini.current);
    fini.current = lu.fini;
    return lu.entier;
  }
  return (
    <input
      {...reste}
      type="text"
      inputMode={inputMode}
      autoComplete="off"
      onClick={(e) => e.currentTarget.select()}
      onChange={(e) => {
        e.target.value = lire(e.target.value);
        onChange?.(e);
      }}
    />
  );
}

/** A text of several lines; the field grows with it, from `rows` lines on. */
export function ChampTexte(props: Commun & TextareaHTMLAttributes<HTMLTextAreaElement>) {
  const { commun, reste } = separer(props);
  const { rows = 3 } = reste;
  return (
    <Cadre {...commun}>
      {(attributs) => (
        <textarea
          dir={sensDuTexte(reste.value)}
          {...reste}
          {...attributs}
          rows={rows}
          style={{ minHeight: `calc(${rows}lh + 1.5rem + 2px)` }}
          className={`${attributs.className} field-sizing-content max-h-[50dvh] resize-none py-3`}
        />
      )}
    </Cadre>
  );
}

/** A choice out of many, with `<option>`s inside. For a few short answers see `Puces` and `Segments`. */
export function ChampListe(props: Commun & SelectHTMLAttributes<HTMLSelectElement>) {
  const { commun, reste } = separer(props);
  return (
    <Cadre {...commun}>
      {(attributs) => (
        <span className={`relative flex min-w-0 items-center ${commun.avant ? 'flex-1 basis-24' : ''}`}>
          <select
            {...reste}
            {...attributs}
            className={`${attributs.className} appearance-none truncate ${commun.avant ? 'pe-6' : 'pe-10'}`}
          />
          <ChevronDown className={`pointer-events-none absolute text-muted ${commun.avant ? 'end-0' : 'end-3'}`} />
        </span>
      )}
    </Cadre>
  );
}

/** A tick box with its sentence beside it. */
export function CaseACocher(props: Commun & InputHTMLAttributes<HTMLInputElement>) {
  const { commun, reste } = separer(props);
  const marque = useMarque(commun.name);
  return (
    <label className={`flex min-h-11 items-start gap-3 py-2.5 ${commun.className ?? ''}`}>
      <input
        {...reste}
        type="checkbox"
        aria-invalid={marque || undefined}
        className="mt-px size-5 shrink-0 accent-blue aria-invalid:outline-2 aria-invalid:outline-offset-2 aria-invalid:outline-alert"
      />
      <span className="min-w-0">
        {commun.libelle}
        {commun.aide && <span className="block text-sm text-muted">{commun.aide}</span>}
      </span>
    </label>
  );
}

/** Written from left to right in Arabic too, beginning below the label. */
const LATINS = /email|url|tel/;

function sensDuChamp(type: string, valeur: unknown) {
  if (LATINS.test(type)) return 'ltr';
  return /text|search/.test(type) ? sensDuTexte(valeur) : undefined;
}

/** An empty field follows the page, a filled one its text. */
function sensDuTexte(valeur: unknown): 'auto' | undefined {
  return valeur ? 'auto' : undefined;
}
