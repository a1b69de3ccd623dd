interface TextPart {
  text: string;
  start: number;
  isMatch: boolean;
}

/** Cuts a name at every occurrence of the key, whatever its letter case; no character of the key is special. */
export function splitByKey(name: string, searchKey: string): TextPart[] {
  const lowerName = name.toLowerCase();
  const key = searchKey.toLowerCase();
  // Lower case can be longer than the text itself: its places would be wrong.
  if (!key || lowerName.length !== name.length) return [{ text: name, start: 0, isMatch: false }];
  const parts: TextPart[] = [];
  let start = 0;
  for (let found = lowerName.indexOf(key); found >= 0; found = lowerName.indexOf(key, start)) {
    if (found > start) parts.push({ text: name.slice(start, found), start, isMatch: false });
    parts.push({ text: name.slice(found, found + key.length), start: found, isMatch: true });
    start = found + key.length;
  }
  if (start < name.length) parts.push({ text: name.slice(start), start, isMatch: false });
  return parts;
}
