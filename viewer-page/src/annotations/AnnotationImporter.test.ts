/*
 * Runs command strings through a real importer and store, then checks the annotations that remain.
 * Two records decide each outcome: the store holds what is shown, while the importer remembers the
 * latest accepted command per name, even for deleted annotations. Dates inside the commands settle
 * conflicts, so most cases vary only the second.
 */
import type { PageInfo } from '../engine/protocol';
import { Signal } from '../Signal';
import { AnnotationImporter } from './AnnotationImporter';
import { AnnotationStore } from './AnnotationStore';
import { makeElement, writeAnnotations, writeDeletion } from './XfdfElement';

/**
 * Keys start at 1, but commands carry a zero-based page index: page '1' resolves to key 2, and
 * page '0' to key 1.
 */
const pages: PageInfo[] = [1, 2].map((key) => ({ key, left: 0, bottom: 0, width: 100, height: 100, turns: 0 }));

/**
 * Builds a new store and importer each time, because remembered versions from another test would
 * reject commands with older dates.
 */
function start() {
  const store = new AnnotationStore(new Signal(pages));
  const importer = new AnnotationImporter(store);
  const skipped = jest.fn();
  const take = (commands: string[]) => importer.import(commands, { onFields: () => undefined, onSkipped: skipped });
  return { store, importer, skipped, take };
}

/**
 * Takes a single digit only, since the tens digit of the seconds is already in the string: 5 gives
 * D:20240101000005Z.
 */
const dateAt = (second: number) => `D:2024010100000${second}Z`;
const square = (color: string, second = 0) =>
  writeAnnotations('add', [makeElement('square', { name: 's', page: '1', color, date: dateAt(second) })]);

describe('imported annotations', () => {
  it('are added, replaced and deleted by name, while broken commands are skipped', () => {
    const { store, take, skipped } = start();
    // Both squares have the same date, so this also requires that a tie goes to the command
    // imported last.
    take([square('#111111'), '<broken', square('#222222')]);
    expect(store.get('s')).toMatchObject({ pageKey: 2, element: { attributes: { color: '#222222' } } });
    expect(skipped).toHaveBeenCalledTimes(1);
    take([writeDeletion('s', dateAt(1)), writeDeletion('never seen', dateAt(1))]);
    expect(store.get('s')).toBeUndefined();
  });

  it('change nothing if they are the same as before', () => {
    const { store, take } = start();
    take([square('#111111')]);
    const changed = jest.fn();
    store.watch(changed);
    // The repeated command is accepted, but the importer compares the serialized annotations and
    // returns before `put`, so watchers hear nothing.
    take([square('#111111')]);
    expect(changed).not.toHaveBeenCalled();
  });

  it('return to their state in the file when they are reset, and then accept older changes', () => {
    const { store, importer, take } = start();
    const elements = ['changed', 'removed'].map((name) => makeElement('ink', { name, page: '0' }));
    for (const element of elements) store.putFromFile(element, 1);
    store.put(makeElement('ink', { name: 'changed', page: '0', color: '#FF0000' }));
    store.remove('removed');
    take([square('#222222', 9)]);
    importer.recordLocalChange('s', square('#222222', 9));
    // Both calls are needed: `reset` restores the store, while `forget` drops the version from
    // second 9, which would otherwise block the square from second 0 below.
    for (const name of ['changed', 'removed', 's']) {
      store.reset(name);
      importer.forget(name);
    }
    expect(store.all().map(({ element }) => element)).toEqual(elements);
    expect(store.removedFromFile.size).toBe(0);
    take([square('#111111')]);
    expect(store.get('s')?.element.attributes.color).toBe('#111111');
  });

  it('keep their state in the file when they are deleted and restored', () => {
    const { store, take } = start();
    const inFile = makeElement('freetext', { name: 's', page: '1' });
    store.putFromFile(inFile, 2, { isForeign: true });
    // The deletion moves the entry to `removedFromFile`, where the later `put` finds it and
    // carries over `inFile` and `isForeign`.
    take([writeDeletion('s', dateAt(1)), square('#111111', 2)]);
    expect(store.get('s')).toMatchObject({ inFile, isForeign: true });
    expect(store.removedFromFile.size).toBe(0);
  });

  it('do not overwrite newer changes after the open file was replaced', () => {
    const { store, importer, take } = start();
    const ink = writeAnnotations('add', [makeElement('ink', { name: 'gone', page: '0', date: dateAt(0) })]);
    const oldList = [square('#111111'), ink];
    take([...oldList, square('#00FF00', 1), writeDeletion('gone', dateAt(1))]);
    // Must precede `clear`, because it reads the current elements from the store. Here it saves
    // the green square and marks 'gone' as deleted.
    importer.saveLocalChanges();
    store.clear();
    store.putFromFile(makeElement('ink', { name: 'gone', page: '0' }), 1);
    // Runs after loading, so that the deletion also removes the 'gone' that the new file brought
    // back.
    importer.restoreLocalChanges();
    take(oldList);
    expect(store.all().map(({ element }) => element.attributes.color)).toEqual(['#00FF00']);
  });

  it.each([
    ['an older change', square('#222222', 4), '#00FF00'],
    ['a later change', square('#222222', 6), '#222222'],
    ['an older deletion', writeDeletion('s', dateAt(4)), '#00FF00'],
    ['a later deletion', writeDeletion('s', dateAt(6)), undefined],
  ])('replace the change of the user only if they are later: %s', (_case, command, color) => {
    const { store, importer, take } = start();
    take([square('#00FF00')]);
    // Records only the version from second 5 and leaves the store alone, so second 4 loses and
    // second 6 wins.
    importer.recordLocalChange('s', square('#00FF00', 5));
    take([command]);
    expect(store.get('s')?.element.attributes.color).toBe(color);
  });
});
