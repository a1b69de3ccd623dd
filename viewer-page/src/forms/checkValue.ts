const offWords = new Set(['Off', 'No', 'false', '']);

/**
 * Returns the state of a check box for a value, or undefined if the value doesn't fit. Exact matches come first, since
 * an "on" value may be called "No". Words such as "Yes" are only clear if there is a single "on" value.
 */
export function checkValue(value: string, onValues: ReadonlySet<string>): string | undefined {
  if (onValues.has(value)) return value;
  if (offWords.has(value)) return 'Off';
  return onValues.size === 1 ? [...onValues][0] : undefined;
}
