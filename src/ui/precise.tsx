import type { ReactNode } from 'react';

/** Read out after the words of a button of which there are many: "Rate", which lesson. It isn't drawn. */
export function Precise({ children }: { children: ReactNode }) {
  return <span className="sr-only"> — {children}</span>;
}
