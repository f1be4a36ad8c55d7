/*
 * Builds the formatters for lesson dates, in a short form and in all-figure forms for tables.
 */
import { dateFormat } from '../../l10n/dates';

/**
 * Shared by both formats that show a time; they differ only in the month.
 */
const jourEtHeure = { weekday: 'short', day: '2-digit', hour: '2-digit', minute: '2-digit' } as const;

/** "jeu. 18 déc., 17:30" */
export const formatLessonDateTime = dateFormat({ ...jourEtHeure, month: 'short' });

/** "03/11/25" */
export const formatTableDate = dateFormat({ day: '2-digit', month: '2-digit', year: '2-digit' });

/** "jeu. 18/12 17:30" */
export const formatTableDateTime = dateFormat({ ...jourEtHeure, month: '2-digit' });
