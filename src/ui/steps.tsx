/** What is to be done, one step after the other. */
export function Etapes({ etapes }: { etapes: readonly string[] }) {
  return (
    <ol className="flex flex-col gap-2">
      {etapes.map((etape, i) => (
        <li key={etape} className="flex gap-3">
          <span className="grid size-6 shrink-0 place-items-center rounded-full bg-blue-soft text-sm font-semibold text-blue-ink">
            {i + 1}
          </span>
          {etape}
        </li>
      ))}
    </ol>
  );
}
