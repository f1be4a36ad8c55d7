import { withFocus } from '../../core/notifications/focus-links';

/** To the session's invoice, in the space of who pays it: a brother's, or the parent's own. */
export const invoiceLink = ({ id, payer }: { id: string; payer: string | null }) =>
  `/parent-dashboard?enfant=${payer}&vers=${encodeURIComponent(withFocus('/my-payments', id))}`;
