/** How far something is, from 0 to 100; the words beside it say the same. */
export function Progression({ pourCent }: { pourCent: number }) {
  return (
    <span aria-hidden className="block h-1.5 w-full overflow-hidden rounded-full bg-neutral-soft">
      <span className="block h-full bg-turquoise-fill" style={{ width: `${pourCent}%` }} />
    </span>
  );
}
