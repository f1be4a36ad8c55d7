/*
 * Turns a month's pay into an account: one entry for each line that salaryAccount yields, then the
 * net total. Line picks the title, detail and amount by the kind of line, and hands penalties to
 * PenaltyLine. The total is read from the summary and not added up here, so the lines and the net
 * agree only if salaryAccount and the summary do. Both components need a summary that is not null.
 */
import { ecrireMontant } from '../../l10n/money';
import { Compte, Poste } from '../../ui/account';
import { Isole, TexteChiffre } from '../../ui/isolated';
import { Suite } from '../../ui/sequence';
import { penaltyReasonLabel } from './penalty-reasons';
import { salaryAccount, type SalaryLine } from './salary-account';
import { formatHoursMinutes, formatMinutesHours, type TeacherPenalty } from './salary-engine';
import type { SalaryMonthData } from './settled-months';
import { useSalaryTexts } from './use-salary-texts';

/**
 * Writes the sign apart from the number: -12.5 becomes "− 12.50" and 0 becomes "+ 0.00". Math.abs
 * keeps a second minus from appearing.
 */
const signed = (amount: number) => `${amount < 0 ? '−' : '+'} ${Math.abs(amount).toFixed(2)}`;

/** The net pay, line by line. */
export function Account({ data }: { data: SalaryMonthData }) {
  const { site } = useSalaryTexts();
  const { state } = data;
  // While the month is live the total gets ≈ in front, since the figure can still change.
  const net = data.summary!.netSalary.toFixed(2);
  return (
    <Compte libelle={site('tch.sal.payDetail')}>
      {salaryAccount(data, data.detail).map((line, i) => (
        <Line key={i} line={line} data={data} />
      ))}
      <Poste
        total
        titre={site(state === 'paid' ? 'tch.sal.totalPaid' : 'tch.sal.totalNet')}
        montant={state === 'live' ? `≈ ${net}` : net}
      />
    </Compte>
  );
}

function Line({ line, data }: { line: SalaryLine; data: SalaryMonthData }) {
  const { t, site } = useSalaryTexts();
  const { hourlyRate, hoursWorked, coursesValidated, coursesTotal, bonusTempsMinutes, activeLoan } = data.summary!;
  const montant = signed(line.montant);
  switch (line.quoi) {
    case 'base': {
      const hours = `${formatHoursMinutes(hoursWorked)} × ${ecrireMontant(hourlyRate, 'EGP')}`;
      // With no lessons in the month this is false instead of a text, and only the hours times the
      // rate remain as detail.
      const lessons = coursesTotal > 0 && t.lessonsCounted(coursesValidated, coursesTotal);
      return (
        <Poste
          titre={site('tch.sal.baseSalary')}
          detail={<Suite parties={[lessons, <Isole key="heures">{hours}</Isole>]} />}
          montant={line.montant.toFixed(2)}
        />
      );
    }
    case 'temps':
      // The detail gives the average per validated lesson, then the total: 30 minutes over 10
      // lessons gives 3 and 30. A line of this kind therefore relies on coursesValidated being
      // above zero.
      return (
        <Poste
          titre={t.extraTime}
          detail={t.extraTimeOf(bonusTempsMinutes / coursesValidated, bonusTempsMinutes)}
          montant={montant}
        />
      );
    case 'ajustement': {
      const { type, category, note } = line.ajustement;
      const kind = site(type === 'bonus' ? 'tch.sal.bonusLabel' : 'tch.sal.deductionLabel');
      // A category, when there is one, becomes the title and the word for bonus or deduction moves
      // into the detail; without one, that word is the title itself. Only teacher_of_month is
      // translated; other categories are shown as they were written, inside bdi so that their
      // writing direction doesn't disturb the text around them.
      const reason = category === 'teacher_of_month' ? t.teacherOfMonth : category;
      return (
        <Poste
          titre={reason ? <bdi>{reason}</bdi> : kind}
          detail={<Suite parties={[reason && kind, note && <bdi key="note">{note}</bdi>]} />}
          montant={montant}
        />
      );
    }
    case 'penalite':
      return <PenaltyLine penalty={line.penalite} montant={montant} />;
    case 'pret': {
      // What is left of the loan is today's figure, not that of the month, so a paid month leaves
      // it out.
      const left =
        data.state !== 'paid' && activeLoan && `${site('tch.sal.remaining')} : ${activeLoan.remaining.toFixed(2)}`;
      return (
        <Poste
          titre={site('tch.sal.loanInst')}
          detail={left && <TexteChiffre>{left}</TexteChiffre>}
          montant={montant}
        />
      );
    }
    // Takes the kinds without a case of their own. Whatever isn't autresPrimes is titled as
    // deductions, so a new kind of line needs its own case above.
    default:
      return (
        <Poste
          titre={site(line.quoi === 'autresPrimes' ? 'tch.sal.bonuses' : 'tch.sal.deductions')}
          montant={montant}
        />
      );
  }
}

/** One that the office has taken back stays in sight, struck through, with the office's reason. */
function PenaltyLine({ penalty, montant }: { penalty: TeacherPenalty; montant: string }) {
  const { t, day } = useSalaryTexts();
  const { infractionDate, reasonKey, deductionMinutes, cancelNote } = penalty;
  // Built once because both outcomes show it: plain for an active penalty, struck through for any
  // other status. The second entry also gets no montant, as nothing is taken off for it.
  const why = (
    <Suite
      parties={[
        day(infractionDate),
        penaltyReasonLabel(reasonKey, t.langue),
        <Isole key="temps">{formatMinutesHours(deductionMinutes)}</Isole>,
      ]}
    />
  );
  if (penalty.status === 'active') return <Poste titre={t.penalty} detail={why} montant={montant} />;
  return (
    <Poste
      titre={<s className="text-muted">{t.penalty}</s>}
      detail={
        <>
          <s>{why}</s>
          <Suite parties={[t.cancelledByOffice, cancelNote && <bdi key="note">{cancelNote}</bdi>]} />
        </>
      }
    />
  );
}
