/*
 * Runs three inputs, milliseconds in a string, an ISO string and no date, through the functions
 * that read them.
 */
import { isUserInNewAuthenTestingScope } from '@/state/authentication/newSignUpRule';
import { formatMoment } from './formatMoment';
import { headingOf } from './headings';

/**
 * Months count from 0, so 4 is May. Local time keeps the expected 12:00 valid in any time zone.
 */
const noon = new Date(2021, 4, 1, 12);

it.each([
  ['milliseconds', String(noon.getTime()), 'May 01, 2021 at 12:00', 'Earlier'],
  ['a date string', noon.toISOString(), 'May 01, 2021 at 12:00', 'Earlier'],
  ['nothing', undefined, '', ''],
])('reads dates that arrive as %s', (_form, createdAt, moment, heading) => {
  expect([formatMoment(createdAt), headingOf(createdAt)]).toEqual([moment, heading]);
  expect(isUserInNewAuthenTestingScope({ createdAt, payment: { type: 'FREE' } })).toBe(false);
});
