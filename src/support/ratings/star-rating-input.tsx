import { Star } from 'lucide-react';
import { useId } from 'react';
import { useMarque } from '../../ui/form';
import { Isole } from '../../ui/isolated';

interface Props {
  label: string;
  /** 0 until it is rated. */
  value: number;
  onChange: (value: number) => void;
  /** A tap on the last star takes them all back. */
  facultative?: boolean;
  /** What `Formulaire` calls it in its `marques`. */
  name?: string;
}

/** One to five stars; they run from left to right in Arabic too. */
export function StarRatingInput({ label, value, onChange, facultative, name }: Props) {
  const id = useId();
  const marque = useMarque(name);
  return (
    <fieldset role="radiogroup" aria-label={label} aria-invalid={marque || undefined} className="group/note min-w-0">
      <div className="flex items-baseline justify-between gap-3">
        <span className="text-sm font-semibold group-aria-invalid/note:text-alert">{label}</span>
        <span className="text-sm text-muted">{value > 0 ? <Isole>{value}/5</Isole> : '—'}</span>
      </div>
      <div dir="ltr" className="flex rtl:justify-end">
        {[1, 2, 3, 4, 5].map((etoiles) => (
          <label
            key={etoiles}
            className="relative grid size-11 place-items-center rounded-control text-gold-fill outline-blue has-focus-visible:outline-3"
          >
            <input
              type="radio"
              name={id}
              aria-label={`${label} ${etoiles}/5`}
              checked={etoiles === value}
              onChange={() => onChange(etoiles)}
              onClick={() => facultative && etoiles === value && onChange(0)}
              className="absolute inset-0 size-full cursor-pointer appearance-none"
            />
            <Star className={`size-7 ${etoiles <= value ? 'fill-gold' : ''}`} />
          </label>
        ))}
      </div>
    </fieldset>
  );
}
