import { ArrowLeft } from 'lucide-react';
import { boutonSecond } from './classes';

/** Leads from the details of a request back to the list of choices. */
export function BoutonRetourChoix({ label, onClick }: { label: string; onClick: () => void }) {
  return (
    <button type="button" onClick={onClick} className={`${boutonSecond} w-full sm:w-auto`}>
      <ArrowLeft className="rtl:-scale-x-100" />
      {label}
    </button>
  );
}
