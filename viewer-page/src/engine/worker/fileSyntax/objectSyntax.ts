/** Names, texts, brackets, references and all the rest, as the engine writes them. */
const part = /\((?:\\[\s\S]|[^\\()])*\)|<<|>>|<[^<>]*>|[[\]]|\/[^\s/<>[\]()]*|\d+\s+\d+\s+R\b|[^\s/<>[\]()]+/g;

/** Under which name something stands, beside which others in its dictionary, and within which entries around that. */
export interface EntryPath {
  name: string;
  names: ReadonlySet<string>;
  above: string[];
}

interface EntryRange extends EntryPath {
  start: number;
  end: number;
}

export interface Value extends EntryRange {
  written: string;
  isInArray: boolean;
}

/** An object's entries, whatever they hold, and its values: texts, names, references and numbers, also those of lists. */
function parseObject(object: string) {
  const parts = Array.from(object.matchAll(part), ({ 0: text, index }) => ({ text, start: index }));
  const entries: EntryRange[] = [];
  const values: Value[] = [];
  let at = 0;

  const parseValue = (place: EntryPath, isInArray = false) => {
    const { text, start } = parts[at++];
    const { name, names, above } = place;
    if (text === '<<') return parseDictionary(name ? [...above, name] : above);
    if (text !== '[')
      return values.push({ name, names, above, written: text, isInArray, start, end: start + text.length });
    while (at < parts.length && parts[at].text !== ']') parseValue(place, true);
    return at++;
  };
  const parseDictionary = (above: string[]) => {
    const names = new Set<string>();
    while (at + 1 < parts.length && parts[at].text !== '>>') {
      const { text, start } = parts[at++];
      const name = text.slice(1);
      names.add(name);
      parseValue({ name, names, above });
      entries.push({ name, names, above, start, end: parts[at]?.start ?? object.length });
    }
    return at++;
  };
  while (at < parts.length) parseValue({ name: '', names: new Set(), above: [] });
  return { entries, values };
}

export const readValues = (object: string) => parseObject(object).values;

/** Gives `object` with other words in some places. */
function rewrite(object: string, changes: { start: number; end: number; text: string }[]): string {
  let changed = '';
  let end = 0;
  for (const change of changes.sort((a, b) => a.start - b.start)) {
    // One within another goes with it.
    if (change.start < end) continue;
    changed += object.slice(end, change.start) + change.text;
    end = change.end;
  }
  return changed + object.slice(end);
}

export const withoutEntries = (object: string, isDropped: (place: EntryPath) => boolean): string =>
  rewrite(
    object,
    parseObject(object).entries.flatMap((entry) => (isDropped(entry) ? { ...entry, text: '' } : [])),
  );

/** Where `change` gives nothing, a value stays as it is. */
export const withValues = (object: string, change: (value: Value, at: number) => string | undefined): string =>
  rewrite(
    object,
    parseObject(object).values.flatMap((value, at) => {
      const text = change(value, at);
      return text === undefined ? [] : { ...value, text };
    }),
  );
