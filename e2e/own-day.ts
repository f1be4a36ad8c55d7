import { inject } from 'vitest';
import { moveDate } from './move-date';

// Before each file: what a journey itself reckons from the date belongs to the same day as its phones and the backend.
moveDate(inject('ahead'));
