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
 * The engine writes everything it ever held, also what nothing refers to any more: deleted pages, replaced comments, the
 * words under a redaction. Here only what can be reached from the file's root stays, as `change` leaves it.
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
    // One by one: a report's list of tags can be longer than what a call takes.
    for (const next of references) waiting.push(next);
  }
  for (const id of objects.keys()) if (!reached.has(id)) objects.delete(id);
}

/**
 * A form must have a list of its fields. The engine begins one without it for the letters of its comments, and leaves out
 * what came with the pages of other files. And some programs keep a form a second time in a way of their own, and believe
 * only that: a form that was filled in says so only once.
 */
function completeForm({ objects, trailer }: FileLayout, loose: number[], isFormChanged: boolean) {
  /** Where the value at the end of the path stands: behind all else if there is none. */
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
  // As they came: radio buttons are told apart by their order.
  const missing = loose.filter((field) => !known.has(field)).sort((a, b) => a - b);
  const references = missing.map((field) => `${field} 0 R `).join('');
  const isListed = insert(list, '[', references) || insert(find('/Root', '/AcroForm'), '<<', `/Fields[${references}]`);
  if (!isListed && references) insert(find('/Root'), '<<', `/AcroForm<</Fields[${references}]>>`);
}

/**
 * `clearedFields` names fields in which nothing is chosen any more, `removed` what goes though others may refer to it: to them it
 * is nothing then.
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
  /** Fields that belong to no other one: those of added pages. */
  const loose: number[] = [];
  keepReachable(layout, ({ id, bytes }, value) => {
    const entry = (name: string) => entryOf(bytes, value.start, name)[1];
    const subtype = entry('/Subtype');
    const isField = subtype && isWrittenAt(bytes, subtype.start, '/Widget') && entry('/T');
    if (isField && !entry('/Parent')) loose.push(id);
    const choice = clearedFields.has(id) && entry('/V');
    // Not every program bears gaps in the list of what lies on a page.
    const list = gone.size > 0 && (isWrittenAt(bytes, value.start, '[') ? value : entry('/Annots'));
    const listed = list ? readTokens(bytes, list.start + 1).tokens : [];
    const gaps = listed.filter(({ reference = 0 }) => gone.has(reference));
    return [...gaps.map((gap) => ({ ...gap, text: '' })), ...(choice ? [{ ...choice, text: '/Off' }] : [])];
  });
  if (layout.objects.size === 0) return undefined;
  completeForm(layout, loose, isFormChanged);
  return writeFileOf(layout);
}
