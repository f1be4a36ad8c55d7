import { CircleAlert } from 'lucide-react';
import { useId, type InputHTMLAttributes } from 'react';
import { champ } from './classes';

/** Written from left to right in Arabic too, beginning below the label. */
const LATINS = /email|url|tel/;

interface Props extends InputHTMLAttributes<HTMLInputElement> {
  libelle: string;
  aide?: string;
  erreur?: string | null;
}

/** A field under its label, with its hint or what is wrong with it below. */
export function Champ({ libelle, aide, erreur, className = '', ...champs }: Props) {
  const id = useId();
  return (
    <div className={`flex min-w-0 flex-col gap-1.5 ${className}`}>
      <label htmlFor={id} className="text-sm font-semibold">
        {libelle}
      </label>
      <input
        {...champs}
        id={id}
        aria-invalid={erreur ? true : undefined}
        aria-describedby={erreur || aide ? `${id}-note` : undefined}
        {...(LATINS.test(champs.type ?? '')
          ? { dir: 'ltr', className: `${champ} rtl:text-end` }
          : { className: champ })}
      />
      {(erreur || aide) && (
        <p id={`${id}-note`} className={`flex items-start gap-1.5 text-sm ${erreur ? 'text-alert' : 'text-muted'}`}>
          {erreur && <CircleAlert className="mt-px size-4" />}
          {erreur || aide}
        </p>
      )}
    </div>
  );
}
