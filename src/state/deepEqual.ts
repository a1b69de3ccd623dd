const isObject = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null;

function areArraysEqual(one: unknown[], other: unknown[]) {
  if (one.length !== other.length) return false;
  for (let index = 0; index < one.length; index++) {
    // Compare references first, without a function call: most records of a changed list are the same objects.
    if (one[index] !== other[index] && !deepEqual(one[index], other[index])) return false;
  }
  return true;
}

function areRecordsEqual(one: Record<string, unknown>, other: Record<string, unknown>) {
  const keys = Object.keys(one);
  if (keys.length !== Object.keys(other).length) return false;
  return keys.every((key) => one[key] === other[key] || (key in other && deepEqual(one[key], other[key])));
}

/** Compares plain data and dates by value. */
export function deepEqual(one: unknown, other: unknown): boolean {
  if (Object.is(one, other)) return true;
  if (!isObject(one) || !isObject(other)) return false;
  if (Array.isArray(one)) return Array.isArray(other) && areArraysEqual(one, other);
  if (one instanceof Date) return other instanceof Date && Object.is(one.getTime(), other.getTime());
  return !Array.isArray(other) && areRecordsEqual(one, other);
}
