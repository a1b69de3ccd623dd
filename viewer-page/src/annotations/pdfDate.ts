import { isPossibleDate } from '@/xfdf/possibleDate';

const twoDigits = (value: number) => String(value).padStart(2, '0');

/** Writes the date in UTC. PDF files and commands use the same format. */
export function writePdfDate(date: Date): string {
  const parts = [
    date.getUTCMonth() + 1,
    date.getUTCDate(),
    date.getUTCHours(),
    date.getUTCMinutes(),
    date.getUTCSeconds(),
  ];
  return `D:${date.getUTCFullYear()}${parts.map(twoDigits).join('')}Z`;
}

/** Returns undefined for dates that can't be true. */
export function readPdfDate(text: string | undefined): Date | undefined {
  const parts = /^(?:D:)?(\d{4})(\d\d)?(\d\d)?(\d\d)?(\d\d)?(\d\d)?(?:([+-])(\d\d)'?(\d\d)?'?)?/.exec(text ?? '');
  if (!parts) return undefined;
  const [, year, month = '01', day = '01', hour = '00', minute = '00', second = '00', sign, zoneHours, zoneMinutes] =
    parts;
  const time = Date.UTC(+year, +month - 1, +day, +hour, +minute, +second);
  const zone = sign ? (sign === '-' ? -1 : 1) * (+zoneHours * 60 + +(zoneMinutes ?? 0)) * 60_000 : 0;
  const date = new Date(time - zone);
  return isPossibleDate(date) ? date : undefined;
}
