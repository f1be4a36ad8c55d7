/*
 * Shows how a teacher's pay for one month is made up, followed either by the payslip or by a line
 * saying why there is none yet. The month's state and whether it is the current one decide the
 * title, the print button and that last part. The account and the hours box read the same month
 * data, so their figures share one source.
 */
import { Printer } from 'lucide-react';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { surTelephone } from '../../phone/phone';
import { pontNatif } from '../../phone/pont-natif';
import { SectionCard } from '../../ui/cards';
import { boutonSecondPetit } from '../../ui/classes';
import { Isole } from '../../ui/isolated';
import { Account } from './account';
import { Payslip } from './payslip';
import { formatMinutesHours } from './salary-engine';
import type { SalaryMonth } from './salary-period';
import type { SalaryMonthData } from './settled-months';
import { useSalaryTexts } from './use-salary-texts';

interface Props {
  data: SalaryMonthData;
  month: SalaryMonth;
  /**
   * Outranks the state of the data: even a paid month has no payslip while it is the current one.
   */
  isCurrent: boolean;
  /** The teacher's. */
  name: string;
}

/** How the net pay comes about. The payslip of a paid month can be printed. */
export function AccountCard({ data, month, isCurrent, name }: Props) {
  const { t, site } = useSalaryTexts();
  const langue = useLangueAppli();
  const { state } = data;
  // One condition governs both the button and the Payslip element, so printing is offered only
  // when there is a payslip on the page. When it is false, the note below looks at the current
  // month first, then at live, and treats the rest as settled.
  const printable = state === 'paid' && !isCurrent;

  function print() {
    // The phone's own view of a page has no printer.
    if (surTelephone()) pontNatif.ouvrirSite(`/${langue}/my-salary`);
    else window.print();
  }

  return (
    <>
      <SectionCard
        title={site(state === 'paid' ? 'tch.sal.payslip' : 'tch.sal.payDetail')}
        padded={false}
        action={
          printable && (
            <button type="button" title={site('tch.sal.dlBulletin')} className={boutonSecondPetit} onClick={print}>
              <Printer className="size-4" />
              {site('tch.sal.printPdf')}
            </button>
          )
        }
      >
        <Account data={data} />
        <HoursWithPenalties data={data} />
      </SectionCard>
      {printable ? (
        <Payslip {...{ data, month, name }} />
      ) : (
        <p className="px-1 text-sm text-muted">
          {t.noPayslipYet[isCurrent ? 'current' : state === 'live' ? 'live' : 'settled']}
        </p>
      )}
    </>
  );
}

/**
 * Shows taught, deducted and payable hours, and only when the month lists a penalty. The test
 * counts entries whatever their status.
 */
function HoursWithPenalties({ data: { summary, detail } }: { data: SalaryMonthData }) {
  const { t } = useSalaryTexts();
  if (detail.penalties.length === 0) return null;
  const { hoursWorked, penaltyMinutes, payableHours } = summary!;
  // Decimal hours, so 7.5 is written as 7.50 h, whereas the deduction is kept in minutes and goes
  // through formatMinutesHours.
  const hours = (value: number) => `${value.toFixed(2)} h`;
  return (
    <dl className="flex flex-wrap gap-x-6 gap-y-2 border-t border-line px-4 py-3 text-sm">
      {[
        [t.taught, hours(hoursWorked)],
        [t.deducted, `− ${formatMinutesHours(penaltyMinutes)}`],
        [t.payable, hours(payableHours)],
      ].map(([name, value]) => (
        <div key={name}>
          <dt className="text-muted">{name}</dt>
          <dd className="font-semibold">
            <Isole>{value}</Isole>
          </dd>
        </div>
      ))}
    </dl>
  );
}
