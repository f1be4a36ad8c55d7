import { backendClient } from '../../core/backend-client';
import { lignesOuEchec } from '../../core/client/read-rows';

/** One instalment that a student owes for a session: a row of `payments` as it is stored. */
export interface Payment {
  id: string;
  student_id: string;
  session_id: string | null;
  amount: number;
  /** Empty means euros. */
  currency: string | null;
  /** paid, pending, scheduled, late, failed, debt, waived, suspended, refunded, partially_refunded or cancelled */
  status: string;
  due_date: string | null;
  paid_date: string | null;
  method: string | null;
  created_at: string;
}

/** The newest first. Rejects when they could not be read. */
export function fetchStudentPayments(studentId: string): Promise<Payment[]> {
  return lignesOuEchec<Payment>(
    backendClient.from('payments').select('*').eq('student_id', studentId).order('created_at', { ascending: false }),
  );
}
