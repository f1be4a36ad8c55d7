import type { ReactNode } from 'react';

/** A plain table; its rows are `tr`. Where the screen is too narrow for it, draw a list instead (`useTelephone`). */
export function Tableau({ colonnes, children }: { colonnes: readonly string[]; children: ReactNode }) {
  return (
    <table className="w-full text-start text-sm [&_td]:px-2.5 [&_td]:py-2 [&_td:first-child]:ps-4 [&_td:last-child]:pe-4 [&_th]:px-2.5 [&_th:first-child]:ps-4 [&_th:last-child]:pe-4">
      <thead>
        <tr className="border-b border-line text-xs text-muted">
          {colonnes.map((colonne, i) => (
            <th key={i} scope="col" className="h-10 text-start font-semibold">
              {colonne}
            </th>
          ))}
        </tr>
      </thead>
      <tbody className="divide-y divide-line">{children}</tbody>
    </table>
  );
}
