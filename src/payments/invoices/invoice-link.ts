import { withFocus } from '../../core/notifications/focus-links';
import { dansLEspaceDe } from '../../core/parents/student-space';

/** To the session's invoice, in the space of who pays it: a brother's, or the parent's own. */
export const invoiceLink = ({ id, payer }: { id: string; payer: string | null }) =>
  dansLEspaceDe(payer ?? '', withFocus('/my-payments', id));
