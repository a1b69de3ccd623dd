/** Converts a server date to milliseconds since the epoch. It may be a number or a date string. */
export const timeOf = (date?: string) => Number(date) || Date.parse(date ?? '') || 0;
