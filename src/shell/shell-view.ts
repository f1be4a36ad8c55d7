import type { ShellSection } from './sections';

/** What the shell hands to the sections of each role. */
export interface ShellView {
  section: ShellSection;
  /** The open hosted page. */
  page: string | null;
  /** Unread notifications. */
  notifications: number;
}
