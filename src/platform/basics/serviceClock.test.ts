/*
 * Checks which difference the service clock learns from a `Date` header, while the device's time
 * is frozen at half a second past a full one.
 */
import { serviceClock } from './serviceClock';

const day = 24 * 3600_000;
const now = Date.parse('2026-05-04T10:00:00.500Z');

beforeEach(() => jest.spyOn(Date, 'now').mockReturnValue(now));
afterEach(() => jest.restoreAllMocks());

test.each([
  ['keeps that of a clock that is right', 0, now, 0, 0],
  ['corrects a clock that is two days ahead', -2 * day, now, 0, -2 * day + 500],
  ['corrects a clock that is a day behind', day, now, 0, day - 500],
  ['keeps a known one that is still possible', day, now, day + 300, day + 300],
  ['takes no slow response for a wrong clock', -60_000, now - 60_000, 0, 0],
  ['keeps the known one if the service states no time', undefined, now, day, day],
])('learns the difference to the clock of the service: %s', (_what, ahead, sentAt, before, after) => {
  serviceClock.difference = before;
  // `toUTCString` drops the 500 ms. With the device two days ahead, the possible range is -2 days
  // - 500 to -2 days + 500, so the known 0 is cut to the upper end.
  serviceClock.adjust(ahead === undefined ? null : new Date(now + ahead).toUTCString(), sentAt);
  expect(serviceClock.difference).toBe(after);
});
