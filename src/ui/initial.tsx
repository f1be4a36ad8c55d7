import { carreIcone } from './classes';

/** The first letter of a person's name, before it in a list. */
export function Initiale({ nom }: { nom: string }) {
  return (
    <span aria-hidden className={`${carreIcone} rounded-full bg-blue-soft font-semibold text-blue-ink`}>
      {[...nom.trim()][0]?.toUpperCase()}
    </span>
  );
}
