/** A row of `sessions` with every stored column; those that the app reads are named. */
export interface SessionRow {
  id: string;
  ref: string | null;
  student_id: string | null;
  teacher_id: string | null;
  subject: string | null;
  mode: string | null;
  status: string;
  payment_status: string | null;
  start_date: string | null;
  end_date: string | null;
  parent_session_id: string | null;
  created_at: string | null;
  [column: string]: unknown;
}

export interface StudentSessionWithRenewal extends SessionRow {
  renewed_child_id?: string;
  renewed_child_ref?: string | null;
  renewed_child_start_date?: string | null;
  renewed_child_end_date?: string | null;
  renewed_child_status?: string;
  renewed_child_payment_status?: string | null;
  teacher?: { id: string; first_name: string | null; last_name: string | null; email: string | null };
  teacherName?: string;
}

export interface TeacherStudent {
  id: string;
  firstName: string;
  lastName: string;
  email: string;
  zoomEmail: string | null;
  phone: string | null;
  subjects: string[];
  hoursPerWeek: number;
  status: 'trial' | 'active';
  startDate: string | null;
  /** At most four lesson times, with the French weekday, on the device's clock. */
  slots: { day: string; time: string }[];
  mode: string | null;
}

export function fetchStudentSessions(studentId: string): Promise<StudentSessionWithRenewal[]> {
  throw new Error('…');
}

export function fetchTeacherStudents(teacherId: string): Promise<TeacherStudent[]> {
  throw new Error('…');
}
