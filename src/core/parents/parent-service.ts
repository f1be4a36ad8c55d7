export interface ChildSummary {
  id: string;
  firstName: string;
  lastName: string;
  email: string;
  gender: string | null;
  relationship: string;
  isPrimary: boolean;
  activeSessions: number;
  totalCoursesDone: number;
  totalCoursesPlanned: number;
  /** In percent, one decimal. */
  attendanceRate: number;
  unpaidPayments: number;
  lastCourseDate: string | null;
  averageGrade: number | null;
}

export interface ParentAddRequest {
  id: string;
  parentId: string;
  firstName: string;
  lastName: string;
  gender: string;
  birthDate: string | null;
  note: string | null;
  status: string;
  createdStudentId: string | null;
  handledAt: string | null;
  createdAt: string;
}

export interface NewParentAddRequest {
  firstName: string;
  lastName: string;
  gender: string;
  birthDate?: string | null;
  note?: string | null;
}

export function fetchMyChildrenOrThrow(parentId: string): Promise<ChildSummary[]> {
  throw new Error('…');
}

export function fetchMyChildren(parentId: string): Promise<ChildSummary[]> {
  throw new Error('…');
}

export function fetchParentAddRequests(parentId: string): Promise<ParentAddRequest[]> {
  throw new Error('…');
}

export function createParentAddRequest(
  input: NewParentAddRequest,
): Promise<{ ok: true } | { ok: false; error: string }> {
  throw new Error('…');
}
