/**
 * Looks only at the start, in any case: `HTTPS:x` passes, a leading space doesn't.
 */
export const isWebUrl = (text: string) => /^https?:/i.test(text);
