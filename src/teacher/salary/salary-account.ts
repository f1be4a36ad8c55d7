import { auCentime } from '../../l10n/money';
import { sum, type SalaryDetail, type SalaryDetailAdjustment, type TeacherPenalty } from './salary-engine';
import type { MonthFigures } from './settled-months';

/** One line of the account: what it adds to the pay, or takes from it. */
export type SalaryLine = { montant: number } & (
  | { quoi: 'base' | 'temps' | 'pret' | 'autresPrimes' | 'autresRetenues' }
  | { quoi: 'ajustement'; ajustement: SalaryDetailAdjustment }
  | { quoi: 'penalite'; penalite: TeacherPenalty }
);

/**
 * How the net pay comes about, line by line: the lines add up to it, to the cent. What the known reasons leave of the
 * office's sums is a line without a reason.
 */
export function salaryAccount(
  { summary, loanDeduction }: Pick<MonthFigures, 'summary' | 'loanDeduction'>,
  { adjustments, penalties }: Pick<SalaryDetail, 'adjustments' | 'penalties'>,
): SalaryLine[] {
  if (!summary) return [];
  const changes = (bonus: boolean): SalaryLine[] =>
    adjustments
      .filter(({ type }) => (type === 'bonus') === bonus)
      .map((ajustement) => ({ quoi: 'ajustement', montant: ajustement.amount * (bonus ? 1 : -1), ajustement }));
  const total = (lines: readonly SalaryLine[]) => sum(lines.map(({ montant }) => montant));

  const temps: SalaryLine = { quoi: 'temps', montant: summary.bonusTempsMontant };
  const bonuses = [temps, ...changes(true)];
  const otherBonuses = auCentime(summary.totalBonuses - total(bonuses));

  const deductions = [...changes(false), ...penaltyLines(penalties, summary.hourlyRate)];
  const withoutReason = auCentime(summary.totalDeductions + total(deductions));
  const instalment = summary.activeLoan?.monthlyInstallment ?? 0;
  // A loan may be younger than the month that the office has settled.
  const loan = loanDeduction ?? (instalment <= withoutReason ? instalment : 0);

  const lines: SalaryLine[] = [
    { quoi: 'base', montant: summary.grossSalary },
    ...bonuses,
    { quoi: 'autresPrimes', montant: otherBonuses },
    ...deductions,
    { quoi: 'pret', montant: -loan },
  ];
  lines.push({ quoi: 'autresRetenues', montant: auCentime(summary.netSalary - total(lines)) });
  return lines.filter(({ quoi, montant }) => montant !== 0 || quoi === 'base' || quoi === 'penalite');
}

/** Their minutes are rounded together, so that three thirds of a pound are one. */
function penaltyLines(penalties: readonly TeacherPenalty[], hourlyRate: number): SalaryLine[] {
  let minutes = 0;
  return penalties.map((penalite) => {
    const before = auCentime((minutes * hourlyRate) / 60);
    if (penalite.status === 'active') minutes += penalite.deductionMinutes;
    return { quoi: 'penalite', montant: auCentime(before - auCentime((minutes * hourlyRate) / 60)), penalite };
  });
}
