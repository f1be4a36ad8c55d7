import { moveDate } from '../e2e/move-date';
import { TESTS_AT } from './tests-at';

// Each file of rules and calls begins at the same moment. Its backend and its database tell the time by this clock, too.
moveDate(TESTS_AT - Date.now());
