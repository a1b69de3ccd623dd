/** In milliseconds since the epoch, which services write as such or as a date. */
export const timeOf = (date?: string | null) => Number(date) || Date.parse(date ?? '') || 0;
