/**
 * All tests have a day of their own, on which the clocks tick on from this moment: the demo lays its lessons out from
 * the present weekday and hour, so they would meet other ones on each day. To see another day:
 * `TESTS_AT='2027-05-03T07:00Z' npm test`
 */
export const TESTS_AT = Date.parse(process.env.TESTS_AT || '2027-01-06T10:00Z');
