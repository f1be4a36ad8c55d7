import type { Row } from '../server/database';
import { sessionId, type Lesson, type PlanName } from './lessons';
import { fullName, person, type Name } from './people';
import { demoId, type Rows } from './rows';
import type { Times } from './times';

export function paymentRows(times: Times): Rows {
  const payment = (student: Name, plan: PlanName, due: number, amount: number, data: Row) => ({
    currency: 'EUR',
    ...data,
    id: demoId(`paiement ${plan} ${due}`),
    student_id: person(student),
    session_id: sessionId(plan),
    amount,
    due_date: times.day(due),
    created_at: times.at(due - 10, 8),
  });
  const paid = (days: number, method: string) => ({ status: 'paid', paid_date: times.day(days), method });
  return {
    payments: [
      payment('adam', 'coran-adam-1', -43, 96, paid(-43, 'stripe')),
      payment('adam', 'coran-adam', -15, 96, paid(-15, 'stripe')),
      payment('adam', 'coran-adam', 13, 96, { status: 'scheduled' }),
      payment('adam', 'arabe-binome', -14, 128, paid(-13, 'paypal')),
      payment('adam', 'arabe-binome', 0, 128, { status: 'pending' }),
      payment('lina', 'coran-lina', 2, 72, { status: 'pending' }),
      payment('sarah', 'coran-sarah', -14, 96, paid(-14, 'wise')),
      payment('sarah', 'coran-sarah', 5, 96, { status: 'pending' }),
      payment('sarah', 'tajwid-groupe', -28, 60, paid(-27, 'bank_transfer')),
      payment('youssef', 'arabe-youssef', -40, 96, paid(-40, 'cash')),
      payment('youssef', 'arabe-youssef', -9, 96, { status: 'suspended' }),
      payment('youssef', 'coran-youssef', -14, 72, paid(-14, 'stripe')),
      payment('ilyes', 'arabe-ilyes', -6, 72, { status: 'late' }),
      payment('rayan', 'coran-rayan', -20, 80, { status: 'refunded', method: 'stripe' }),
    ],
    subscriptions: [
      {
        id: demoId('abonnement d’Adam'),
        session_id: sessionId('coran-adam'),
        student_id: person('adam'),
        plan_type: '4weeks',
        plan_label: 'Abonnement 4 semaines',
        plan_price: 96,
        plan_currency: 'EUR',
        status: 'active',
        stripe_subscription_id: 'sub_demo',
        requested_at: times.at(-44, 9),
        activated_at: times.at(-43, 9),
        next_billing_at: times.at(13, 9),
        created_at: times.at(-44, 9),
      },
    ],
    payment_settings: [{ id: 1, paypal_fee_pct: 7.5 }],
    wise_settings: [
      {
        id: 1,
        is_enabled: true,
        iban: 'BE00 0000 0000 0000',
        bic: 'EXEMPLEXXX',
        beneficiary_name: 'Nuvrel',
        default_currency: 'EUR',
        reference_prefix: 'NVR',
        payment_delay_days: 7,
        amount_tolerance_pct: 0,
      },
    ],
  };
}

const RATE: Partial<Record<Name, number>> = { ahmad: 120, mariam: 110 };

export function salaryRows(times: Times, lessons: Lesson[]): Rows {
  const [year, month] = times.day(0).split('-').map(Number) as [number, number];
  const last = month === 1 ? { year: year - 1, month: 12 } : { year, month: month - 1 };
  const monthText = (days: number) => times.day(days).slice(0, 7);
  const pay = (name: Name) => {
    const hours = lessons.filter((lesson) => lesson.teacher === name && lesson.status === 'done').length;
    const hourly_rate = RATE[name]!;
    return { hours, hourly_rate, gross: hours * hourly_rate, net: hours * hourly_rate + 500 - 250 };
  };
  const teachers: Name[] = ['ahmad', 'mariam'];
  return {
    teacher_payroll: teachers.map((name, i) => ({
      teacher_id: person(name),
      hourly_rate: RATE[name],
      salary_transfer_phone: `+20 100 000 00 0${i + 1}`,
    })),
    teacher_loans: [
      {
        id: demoId('prêt d’Ahmad'),
        teacher_id: person('ahmad'),
        status: 'active',
        monthly_installment: 250,
        remaining: 1000,
      },
    ],
    teacher_penalties: [
      {
        id: demoId('retard d’Ahmad'),
        teacher_id: person('ahmad'),
        infraction_date: times.day(-4),
        infraction_time: '17:30',
        reason_key: 'late_over_5min',
        deduction_minutes: 30,
        status: 'active',
        created_by: person('bilal'),
        created_at: times.at(-3, 10),
      },
    ],
    teacher_recurring_bonuses: [
      {
        id: demoId('prime d’Ahmad'),
        teacher_id: person('ahmad'),
        category: 'Transport',
        amount: 200,
        currency: 'EGP',
        debut: monthText(-200),
        active: true,
      },
    ],
    teacher_salary_adjustments: [
      {
        id: demoId('professeur du mois'),
        teacher_id: person('mariam'),
        ...last,
        type: 'bonus',
        category: 'teacher_of_month',
        amount: 500,
        note: 'Professeure du mois',
        created_at: times.at(-5, 10),
      },
      {
        id: demoId('prime de matériel'),
        teacher_id: person('ahmad'),
        year,
        month,
        type: 'bonus',
        category: 'Matériel',
        amount: 300,
        note: 'Nouveau casque',
        created_at: times.at(-2, 10),
      },
    ],
    salary_periods: [{ ...last, status: 'closed', closed_at: times.at(-3, 18), closed_by: person('bilal') }],
    teacher_salary_snapshots: teachers.map((name) => {
      const { hours, hourly_rate, gross, net } = pay(name);
      return {
        id: demoId(`salaire ${name}`),
        teacher_id: person(name),
        ...last,
        status: name === 'ahmad' ? 'paid' : 'validated',
        teacher_name: fullName(name),
        hourly_rate,
        hours_worked: hours,
        penalty_minutes: 0,
        penalty_amount: 0,
        gross_salary: gross,
        total_bonuses: 500,
        total_deductions: 250,
        net_salary: net,
        courses_total: hours,
        courses_done: hours,
        courses_absent_unjustified: 0,
        courses_cancelled: 0,
        courses_unconfirmed: 0,
        computed_at: times.at(-4, 18),
        validated_at: times.at(-3, 18),
        paid_at: name === 'ahmad' ? times.at(-2, 12) : null,
      };
    }),
    teacher_salary_payments: [pay('ahmad')].map(({ hours, hourly_rate, gross, net }) => ({
      id: demoId('virement d’Ahmad'),
      teacher_id: person('ahmad'),
      ...last,
      hours_worked: hours,
      hourly_rate,
      gross_salary: gross,
      total_bonuses: 500,
      total_deductions: 0,
      loan_deduction: 250,
      net_salary: net,
      loan_id: demoId('prêt d’Ahmad'),
      paid_at: times.at(-2, 12),
      paid_by: person('bilal'),
    })),
    teacher_absence_requests: [
      {
        id: demoId('absence de Mariam'),
        teacher_id: person('mariam'),
        kind: 'full_day',
        absence_date: times.day(12),
        reason: 'عرس في العائلة',
        status: 'pending',
        created_at: times.at(-1, 12),
      },
    ],
    prayer_change_requests: [
      {
        id: demoId('prière d’Ahmad'),
        teacher_id: person('ahmad'),
        prayer: 'maghreb',
        previous_time: '17:20',
        previous_duration: 15,
        proposed_time: '17:35',
        proposed_duration: 15,
        reason: 'تغيّر الوقت',
        status: 'approved',
        reviewed_by: person('bilal'),
        reviewed_at: times.at(-8, 10),
        created_at: times.at(-9, 12),
      },
    ],
  };
}
