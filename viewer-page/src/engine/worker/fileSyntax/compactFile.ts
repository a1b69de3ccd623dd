import {
  applyChanges,
  type Change,
  type FileLayout,
  type Part,
  readLayout,
  readObject,
  type StoredObject,
  writeFileOf,
} from './fileLayout';
import { entryOf, isWrittenAt, readTokens, type Token } from './readTokens';

/**
 * PDFium also writes objects that nothing refers to any more: deleted pages, replaced comments, redacted text. Keeps
 * only what can be reached from the file's root after `change`.
 */
export function keepReachable(
  { objects, trailer }: FileLayout,
  change: (object: StoredObject, value: Token) => Change[],
) {
  const reached = new Set<number>();
  const waiting = readTokens(trailer.bytes, 0).references;
  for (let id = waiting.pop(); id !== undefined; id = waiting.pop()) {
    const object = objects.get(id);
    if (!object || reached.has(id)) continue;
    reached.add(id);
    let { value, references } = readObject(object);
    const changes = change(object, value);
    if (changes.length > 0) {
      applyChanges(object, changes);
      references = readObject(object).references;
    }
    // Don't spread the array: a long report has more references than a call can have arguments.
    for (const next of references) waiting.push(next);
  }
  for (const id of objects.keys()) if (!reached.has(id)) objects.delete(id);
}

/**
 * Adds missing fields to the form's `Fields`. PDFium creates a form without that array for the fonts of annotations,
 * and doesn't add the fields of imported pages. If a value has changed, also removes the XFA copy of the form, because
 * some programs would only read the old values there.
 */
function completeForm({ objects, trailer }: FileLayout, loose: number[], isFormChanged: boolean) {
  /** Returns the position of the value at the end of the path, or the end of the bytes if there is none. */
  const find = (...path: string[]) => {
    let part: Part = trailer;
    let start = 0;
    for (const name of path) {
      const [, value] = entryOf(part.bytes, start, name);
      const object = objects.get(value?.reference ?? 0);
      part = object ?? part;
      start = object ? readObject(object).value.start : (value?.start ?? part.bytes.length);
    }
    return { part, start };
  };
  const insert = ({ part, start }: ReturnType<typeof find>, opening: string, text: string) => {
    const inside = start + opening.length;
    const isFound = isWrittenAt(part.bytes, start, opening);
    if (isFound) applyChanges(part, [{ start: inside, end: inside, text }]);
    return isFound;
  };
  const remove = (entry: string, ...path: string[]) => {
    const { part, start } = find(...path);
    const [name, value] = entryOf(part.bytes, start, entry);
    if (name) applyChanges(part, [{ start: name.start, end: value.end, text: '' }]);
  };

  if (isFormChanged) {
    remove('/XFA', '/Root', '/AcroForm');
    remove('/NeedsRendering', '/Root');
  }
  const list = find('/Root', '/AcroForm', '/Fields');
  const known = new Set(readTokens(list.part.bytes, list.start + 1).references);
  // Keep the original order, which identifies radio buttons.
  const missing = loose.filter((field) => !known.has(field)).sort((a, b) => a - b);
  const references = missing.map((field) => `${field} 0 R `).join('');
  const isListed = insert(list, '[', references) || insert(find('/Root', '/AcroForm'), '<<', `/Fields[${references}]`);
  if (!isListed && references) insert(find('/Root'), '<<', `/AcroForm<</Fields[${references}]>>`);
}

/**
 * Sets the value of `clearedFields` to `Off`. Deletes `removed` objects even if others refer to them. Both contain
 * object numbers.
 */
export function compactFile(
  bytes: Uint8Array,
  clearedFields: ReadonlySet<number> = new Set(),
  removed: Iterable<number> = [],
  isFormChanged = false,
): Uint8Array<ArrayBuffer> | undefined {
  const layout = readLayout(bytes);
  if (!layout) return undefined;
  const gone = new Set(removed);
  for (const id of gone) layout.objects.delete(id);
  /** Fields without a parent. Those of added pages aren't in the form yet. */
  const loose: number[] = [];
  keepReachable(layout, ({ id, bytes }, value) => {
    const entry = (name: string) => entryOf(bytes, value.start, name)[1];
    const subtype = entry('/Subtype');
    const isField = subtype && isWrittenAt(bytes, subtype.start, '/Widget') && entry('/T');
    if (isField && !entry('/Parent')) loose.push(id);
    const choice = clearedFields.has(id) && entry('/V');
    // Some programs can't read a list of annotations that refers to missing objects.
    const list = gone.size > 0 && (isWrittenAt(bytes, value.start, '[') ? value : entry('/Annots'));
    const listed = list ? readTokens(bytes, list.start + 1).tokens : [];
    const gaps = listed.filter(({ reference = 0 }) => gone.has(reference));
    return [...gaps.map((gap) => ({ ...gap, text: '' })), ...(choice ? [{ ...choice, text: '/Off' }] : [])];
  });
  if (layout.objects.size === 0) return undefined;
  completeForm(layout, loose, isFormChanged);
  return writeFileOf(layout);
}
