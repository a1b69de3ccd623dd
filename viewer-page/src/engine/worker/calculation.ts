/** What a field calculates from others. The names can also stand for groups of fields. */
export interface Calculation {
  operation: 'SUM' | 'PRD' | 'AVG' | 'MIN' | 'MAX';
  fieldNames: string[];
}

const operations: Record<Calculation['operation'], (numbers: number[]) => number> = {
  SUM: (numbers) => numbers.reduce((sum, number) => sum + number, 0),
  PRD: (numbers) => numbers.reduce((product, number) => product * number, 1),
  AVG: (numbers) => operations.SUM(numbers) / numbers.length,
  MIN: (numbers) => Math.min(...numbers),
  MAX: (numbers) => Math.max(...numbers),
};

const string = String.raw`"(?:[^"\\]|\\.)*"`;
const strings = String.raw`${string}(?:\s*,\s*${string})*`;
const call = new RegExp(
  String.raw`^\s*AFSimple_Calculate\s*\(\s*"(SUM|PRD|AVG|MIN|MAX)"\s*,\s*(?:new\s+Array\s*\(\s*(${strings})\s*\)|\[\s*(${strings})\s*\]|(${string}))\s*\)\s*;?\s*$`,
);

/**
 * Reads the call that form editors write for simple calculations. Scripts in files never run, so all others are
 * ignored.
 */
export function readCalculation(script: string): Calculation | undefined {
  const [, operation, inArray, inBrackets, list] = call.exec(script) ?? [];
  if (!operation) return undefined;
  try {
    const names: string[] = JSON.parse(`[${inArray ?? inBrackets ?? list}]`);
    const fieldNames = list ? names[0].split(',').map((name) => name.trim()) : names;
    return { operation: operation as Calculation['operation'], fieldNames };
  } catch {
    return undefined;
  }
}

export type DecimalSeparator = '.' | ',';

/** Reads the separator from the script that formats a number. */
export const readDecimalSeparator = (script: string): DecimalSeparator =>
  /^\s*AFNumber_Format\s*\(\s*\d+\s*,\s*[23]\b/.test(script) ? ',' : '.';

/**
 * Reads a number as people type it. A separator before three digits is ambiguous, as in "1,234", so the field's format
 * decides. Text counts as 0.
 */
export function readNumber(text: string, decimalSeparator: DecimalSeparator): number {
  const digits = text.replaceAll('\u2212', '-').replace(/[^\d.,-]/g, '');
  const last = digits[Math.max(digits.lastIndexOf('.'), digits.lastIndexOf(','))];
  const [, ...parts] = last ? digits.split(last) : [];
  const isMixed = digits.includes('.') && digits.includes(',');
  const isDecimal = parts.length === 1 && (isMixed || parts[0].length !== 3 || last === decimalSeparator);
  const plain = isDecimal
    ? digits.replace(last === '.' ? /,/g : /\./g, '').replace(',', '.')
    : digits.replace(/[.,]/g, '');
  return Number(plain) || 0;
}

export interface NumberField {
  value: string;
  decimalSeparator: DecimalSeparator;
  calculation?: Calculation;
}

const round = (number: number) => Math.round(number * 1e6) / 1e6;

/**
 * Returns the new values of calculated fields, by name. Fields are calculated after those that they depend on. Those
 * that depend on themselves keep their value.
 */
export function calculate(fields: ReadonlyMap<string, NumberField>): Map<string, string> {
  const numbers = new Map<string, number>();
  const numberOf = (name: string, { value, decimalSeparator, calculation }: NumberField): number => {
    const known = numbers.get(name);
    if (known !== undefined) return known;
    if (!calculation) return readNumber(value, decimalSeparator);
    // The result while this field is being calculated.
    numbers.set(name, Number.NaN);
    const inputs = calculation.fieldNames.flatMap((wanted) =>
      [...fields].filter(([other]) => other === wanted || other.startsWith(`${wanted}.`)),
    );
    const result = round(operations[calculation.operation](inputs.map(([other, field]) => numberOf(other, field))));
    numbers.set(name, result);
    return result;
  };
  const changes = new Map<string, string>();
  for (const [name, field] of fields) {
    if (!field.calculation) continue;
    const result = numberOf(name, field);
    const isSame = field.value !== '' && readNumber(field.value, field.decimalSeparator) === result;
    if (Number.isFinite(result) && !isSame) changes.set(name, String(result).replace('.', field.decimalSeparator));
  }
  return changes;
}
