import { backendClient } from '../../core/backend-client';
import type { Row } from '../../core/client/database';
import { lignesOuEchec } from '../../core/client/read-rows';

/** One instalment that a student owes for a session. Without a currency it is in euros. */
export type Payment = Row<'payments'>;

/** The newest first. Rejects when they could not be read. */
export function fetchStudentPayments(studentId: string): Promise<Payment[]> {
  return lignesOuEchec(
    backendClient.from('payments').select('*').eq('student_id', studentId).order('created_at', { ascending: false }),
  );
}
