/** Names, texts, brackets, references and all the rest, as the engine writes them. */
const part = /\((?:\\[\s\S]|[^\\()])*\)|<<|>>|<[^<>]*>|[[\]]|\/[^\s/<>[\]()]*|\d+\s+\d+\s+R\b|[^\s/<>[\]()]+/g;

/**
 * The object without some entries of its dictionaries, whatever they hold. `names` are those of the entry's neighbours,
 * `above` those of the entries around it.
 */
export function withoutEntries(
  object: string,
  isDropped: (name: string, names: ReadonlySet<string>, above: string[]) => boolean,
): string {
  const parts = Array.from(object.matchAll(part), ({ 0: text, index }) => ({ text, start: index }));
  const cuts: { start: number; end: number }[] = [];
  let at = 0;

  const passValue = (above: string[]) => {
    const { text } = parts[at++];
    if (text === '<<') passDictionary(above);
    if (text !== '[') return;
    while (at < parts.length && parts[at].text !== ']') passValue(above);
    at++;
  };
  const passDictionary = (above: string[]) => {
    const entries: { name: string; start: number; end: number }[] = [];
    while (at + 1 < parts.length && parts[at].text !== '>>') {
      const { text, start } = parts[at++];
      passValue([...above, text.slice(1)]);
      entries.push({ name: text.slice(1), start, end: parts[at]?.start ?? object.length });
    }
    at++;
    const names = new Set(entries.map(({ name }) => name));
    cuts.push(...entries.filter(({ name }) => isDropped(name, names, above)));
  };
  while (at < parts.length) passValue([]);

  let kept = '';
  let end = 0;
  // One within another goes with it.
  for (const cut of cuts.sort((a, b) => a.start - b.start)) {
    if (cut.start < end) continue;
    kept += object.slice(end, cut.start);
    end = cut.end;
  }
  return kept + object.slice(end);
}
