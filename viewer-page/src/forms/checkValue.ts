const offWords = new Set(['Off', 'No', 'false', '']);

/**
 * The state that a check box field gets by a value: a box's own "on" value before all else, which may be "No". "Yes" and
 * the like mean "on" only where there is just one way to be on. Nothing where the value says nothing to this field.
 */
export function checkValue(value: string, onValues: ReadonlySet<string>): string | undefined {
  if (onValues.has(value)) return value;
  if (offWords.has(value)) return 'Off';
  return onValues.size === 1 ? [...onValues][0] : undefined;
}
