import {
  type Change,
  type FileLayout,
  readLayout,
  readObject,
  type StoredObject,
  withChanges,
  writeFileOf,
} from './fileLayout';
import { entryOf, isWrittenAt, partsOf, type Value, ValueReader } from './ValueReader';

/**
 * The engine writes everything it ever held, also what nothing refers to any more: deleted pages, replaced comments, the
 * words under a redaction. Here only what can be reached from the file's root stays, as `change` leaves it.
 */
export function keepReachable(
  { objects, trailer }: FileLayout,
  change: (object: StoredObject, value: Value) => Change[],
) {
  const reached = new Set<number>();
  const reader = new ValueReader(trailer.bytes, trailer.start);
  reader.read();
  const waiting = reader.references;
  for (let id = waiting.pop(); id !== undefined; id = waiting.pop()) {
    const object = objects.get(id);
    if (!object || reached.has(id)) continue;
    reached.add(id);
    let { value, references } = readObject(object);
    const changes = change(object, value);
    if (changes.length > 0) {
      Object.assign(object, withChanges(object, changes));
      references = readObject(object).references;
    }
    // One by one: a report's list of tags can be longer than what a call takes.
    for (const next of references) waiting.push(next);
  }
  for (const id of objects.keys()) if (!reached.has(id)) objects.delete(id);
}

/** A field that belongs to no other one: those of added pages. */
function isLooseField({ bytes }: StoredObject, value: Value): boolean {
  const subtype = entryOf(bytes, value, '/Subtype');
  if (!subtype || !isWrittenAt(bytes, subtype.start, '/Widget')) return false;
  return entryOf(bytes, value, '/T') !== undefined && !entryOf(bytes, value, '/Parent');
}

/**
 * A form must have a list of its fields. The engine begins one without it for the letters of its comments, and leaves out
 * what came with the pages of other files. And some programs keep a form a second time in a way of their own, and believe
 * only that: a form that was filled in says so only once.
 */
function completeForm({ objects, trailer }: FileLayout, loose: number[], isFormChanged: boolean) {
  const follow = (around: { id: number; bytes: Uint8Array; value: Value } | undefined, name: string, start: string) => {
    const value = around && entryOf(around.bytes, around.value, name);
    const object = objects.get(value?.reference ?? 0);
    const found = object ? { ...object, value: readObject(object).value } : value && { ...around, value };
    return found && isWrittenAt(found.bytes, found.value.start, start) ? found : undefined;
  };
  const catalog = follow({ id: 0, bytes: trailer.bytes, value: trailer }, '/Root', '<<');
  const form = follow(catalog, '/AcroForm', '<<');
  const list = follow(form, '/Fields', '[');
  const changes = new Map<number, Change[]>();
  const change = ({ id }: { id: number }, start: number, text: string, end = start) =>
    changes.set(id, [...(changes.get(id) ?? []), { start, end, text }]);

  const known = new Set(list && partsOf(list.bytes, list.value).map(({ reference }) => reference));
  // As they came: radio buttons are told apart by their order.
  const missing = loose.filter((field) => !known.has(field)).sort((a, b) => a - b);
  const references = missing.map((field) => `${field} 0 R`).join(' ');
  if (list) change(list, list.value.start + 1, references && `${references} `);
  else if (form) change(form, form.value.start + 2, `/Fields[${references}]`);
  else if (catalog && references) change(catalog, catalog.value.start + 2, `/AcroForm<</Fields[${references}]>>`);

  for (const holder of isFormChanged ? [catalog, form] : []) {
    for (const name of ['/XFA', '/NeedsRendering']) {
      const copy = holder && entryOf(holder.bytes, holder.value, name);
      if (copy) change(holder, copy.nameStart, '', copy.end);
    }
  }
  for (const [id, made] of changes) {
    const object = objects.get(id);
    if (object) Object.assign(object, withChanges(object, made));
  }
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
  const loose: number[] = [];
  keepReachable(layout, (object, value) => {
    if (isLooseField(object, value)) loose.push(object.id);
    const choice = clearedFields.has(object.id) && entryOf(bytes, value, '/V');
    // Not every program bears gaps in the list of what lies on a page.
    const list =
      gone.size > 0 ? (isWrittenAt(bytes, value.start, '[') ? value : entryOf(bytes, value, '/Annots')) : undefined;
    const gaps = (list ? partsOf(bytes, list) : []).filter(({ reference = 0 }) => gone.has(reference));
    return [...gaps.map((gap) => ({ ...gap, text: '' })), ...(choice ? [{ ...choice, text: '/Off' }] : [])];
  });
  if (layout.objects.size === 0) return undefined;
  completeForm(layout, loose, isFormChanged);
  return writeFileOf(layout);
}
