interface TextPart {
  text: string;
  start: number;
  isMatch: boolean;
}

/** Splits a name at every occurrence of the key, ignoring case. */
export function splitByKey(name: string, searchKey: string): TextPart[] {
  const lowerName = name.toLowerCase();
  const key = searchKey.toLowerCase();
  // In lower case, the text can be longer, and the indices would be wrong.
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
