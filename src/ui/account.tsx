import type { ReactNode } from 'react';
import { Isole } from './isolated';

/**
 * An account, line by line; the last one is the sum.
 *
 *   <Compte libelle={t.payslip}>
 *     <Poste titre={t.base} detail="41 × 60 min" montant="4380.00" />
 *     <Poste titre={t.total} montant="4380.00" total />
 *   </Compte>
 */
export function Compte({ libelle, children }: { libelle: string; children: ReactNode }) {
  return (
    <table aria-label={libelle} className="w-full">
      <tbody className="divide-y divide-line">{children}</tbody>
    </table>
  );
}

interface PosteProps {
  titre: ReactNode;
  /** Below the title: why, how much of what. */
  detail?: ReactNode;
  /** With its sign, and with the same decimals in every line; none for what no longer counts. */
  montant?: string;
  total?: boolean;
}

export function Poste({ titre, detail, montant, total = false }: PosteProps) {
  const poids = total ? 'font-semibold' : 'font-normal';
  return (
    // Where the letters are large for the screen, the amount goes below its title.
    <tr className="@max-[16rem]:flex @max-[16rem]:flex-wrap @max-[16rem]:justify-end">
      <th scope="row" className={`w-full py-3 ps-4 pe-3 text-start align-top wrap-anywhere ${poids}`}>
        {titre}
        {detail && <span className="block text-sm font-normal text-muted">{detail}</span>}
      </th>
      {/* At the right in Arabic too, where the decimals meet. */}
      <td className={`py-3 pe-4 text-end align-top rtl:text-start ${poids}`}>{montant && <Isole>{montant}</Isole>}</td>
    </tr>
  );
}
