import type { InputHTMLAttributes } from 'react';
import { ligne } from './classes';

interface Props extends InputHTMLAttributes<HTMLInputElement> {
  libelle: string;
  /** Under the sentence: when it counts. */
  aide?: string;
}

/** A row of settings: a sentence with a switch at its end. Inside a card with divide-y divide-line. */
export function Interrupteur({ libelle, aide, ...reste }: Props) {
  return (
    <label className={`${ligne} cursor-pointer flex-wrap -outline-offset-3 outline-blue has-focus-visible:outline-3`}>
      <span className="min-w-0 flex-1 basis-24">
        <span className="block font-semibold">{libelle}</span>
        {aide && <span className="block text-sm text-muted">{aide}</span>}
      </span>
      <input
        {...reste}
        type="checkbox"
        role="switch"
        className="relative h-7 w-12 shrink-0 cursor-pointer appearance-none rounded-full bg-edge outline-none transition-colors after:absolute after:start-0.5 after:top-0.5 after:size-6 after:rounded-full after:bg-white after:transition-transform checked:bg-blue checked:after:translate-x-5 disabled:opacity-50 rtl:checked:after:-translate-x-5"
      />
    </label>
  );
}
