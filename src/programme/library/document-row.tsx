import { BookOpen, ClipboardCheck } from 'lucide-react';
import type { ReactNode } from 'react';
import { ReadButton } from '../reader/read-button';

/** A row of the library that is one button. */
export const rangee =
  'flex min-h-12 w-full items-center gap-2 rounded-control px-2 py-1.5 text-start -outline-offset-3 transition-colors active:bg-neutral-soft disabled:text-muted';

interface Props {
  url: string | null;
  title: string;
  kind: 'manual' | 'test';
  /** At the row's end. */
  fin?: ReactNode;
  /** Below the title. */
  children?: ReactNode;
}

/** A book or a test paper of the library: a tap anywhere in its row opens it. */
export function DocumentRow({ url, title, kind, fin, children }: Props) {
  return (
    <ReadButton url={url} title={title} className={rangee}>
      {kind === 'test' ? <ClipboardCheck className="text-purple-ink" /> : <BookOpen className="text-blue" />}
      <span className="min-w-0 flex-1">
        <span className="block">
          <bdi>{title}</bdi>
        </span>
        {children}
      </span>
      {fin}
    </ReadButton>
  );
}
