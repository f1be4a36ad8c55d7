import type { ShellSection } from './sections';

/** What the shell hands to the sections of each role. */
export interface ShellView {
  section: ShellSection;
  /** The open hosted page. */
  page: string | null;
  /** Back to the section that was open before the page. */
  revenir: () => void;
  /** Unread notifications. */
  notifications: number;
}
