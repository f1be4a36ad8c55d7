import type { ShellSection } from './sections';

/** What the shell hands to the sections of each role. */
export interface ShellView {
  section: ShellSection;
  /** The open hosted page. */
  page: string | null;
  /** What the link that led there names. */
  focus: string | null;
  /** Unread notifications. */
  notifications: number;
}
