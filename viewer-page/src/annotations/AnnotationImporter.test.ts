import type { PageInfo } from '../engine/protocol';
import { Signal } from '../Signal';
import { AnnotationImporter } from './AnnotationImporter';
import { AnnotationStore } from './AnnotationStore';
import { makeElement, writeAnnotations, writeDeletion } from './XfdfElement';

const pages: PageInfo[] = [1, 2].map((key) => ({ key, left: 0, bottom: 0, width: 100, height: 100, turns: 0 }));

function start() {
  const clock = { now: 1_000_000 };
  const store = new AnnotationStore(new Signal(pages));
  const importer = new AnnotationImporter(store, () => clock.now);
  const skipped = jest.fn();
  const take = (commands: string[], isInitial = false) =>
    importer.import(commands, { isInitial, onFields: () => undefined, onSkipped: skipped });
  return { clock, store, importer, skipped, take };
}

const square = (color: string, date = 'D:20240101000000Z') =>
  writeAnnotations('add', [makeElement('square', { name: 's', page: '1', color, date })]);

describe('imported marks', () => {
  it('set, replace and delete by name; a broken command is skipped', () => {
    const { store, take, skipped } = start();
    take([square('#111111'), '<broken', square('#222222')]);
    expect(store.get('s')).toMatchObject({ pageKey: 2, element: { attributes: { color: '#222222' } } });
    expect(skipped).toHaveBeenCalledTimes(1);
    take([writeDeletion('s'), writeDeletion('never seen')]);
    expect(store.get('s')).toBeUndefined();
  });

  it('change nothing when they say the same again', () => {
    const { store, take } = start();
    take([square('#111111')]);
    const changed = jest.fn();
    store.watch(changed);
    take([square('#111111')]);
    expect(changed).not.toHaveBeenCalled();
  });

  it('are as the file has them, or gone, once they are reset; older states may come then', () => {
    const { store, importer, take } = start();
    const marks = ['changed', 'removed'].map((name) => makeElement('ink', { name, page: '0' }));
    for (const mark of marks) store.putFromFile(mark, 1);
    store.put(makeElement('ink', { name: 'changed', page: '0', color: '#FF0000' }));
    store.remove('removed');
    take([square('#222222', 'D:20240101000009Z')]);
    importer.recordLocalChange('s', square('#222222', 'D:20240101000009Z'));
    for (const name of ['changed', 'removed', 's']) {
      store.reset(name);
      importer.forget(name);
    }
    expect(store.all().map(({ element }) => element)).toEqual(marks);
    expect(store.removedFromFile.size).toBe(0);
    take([square('#111111')]);
    expect(store.get('s')?.element.attributes.color).toBe('#111111');
  });

  it('are still known as the file has them when they are deleted and brought back', () => {
    const { store, take } = start();
    const inFile = makeElement('freetext', { name: 's', page: '1' });
    store.putFromFile(inFile, 2, { isForeign: true });
    take([writeDeletion('s'), square('#111111')]);
    expect(store.get('s')).toMatchObject({ inFile, isForeign: true });
    expect(store.removedFromFile.size).toBe(0);
  });

  it('leave alone what happened while an older list was on its way', () => {
    const { store, take, clock } = start();
    take([square('#222222')]);
    take([square('#111111')], true);
    expect(store.get('s')?.element.attributes.color).toBe('#222222');
    clock.now += 6000;
    take([square('#111111')], true);
    expect(store.get('s')?.element.attributes.color).toBe('#111111');
  });

  it('leave alone what changed before the open file became another one', () => {
    const { store, importer, take, clock } = start();
    take([square('#111111'), writeAnnotations('add', [makeElement('ink', { name: 'gone', page: '0' })])], true);
    clock.now += 60_000;
    take([square('#00FF00', 'D:20240101000009Z'), writeDeletion('gone')]);
    clock.now += 60_000;
    importer.saveLocalChanges();
    store.clear();
    store.putFromFile(makeElement('ink', { name: 'gone', page: '0' }), 1);
    importer.restoreLocalChanges();
    const oldList = [square('#111111'), writeAnnotations('add', [makeElement('ink', { name: 'gone', page: '0' })])];
    take(oldList, true);
    expect(store.all().map(({ element }) => element.attributes.color)).toEqual(['#00FF00']);
    importer.endInitialImport();
    take([square('#222222', 'D:20240101000019Z')], true);
    expect(store.get('s')?.element.attributes.color).toBe('#222222');
  });

  it('lose against a later change of the user, and win against an earlier one', () => {
    const { store, importer, take } = start();
    store.put(makeElement('square', { name: 's', page: '1', color: '#00FF00' }));
    importer.recordLocalChange('s', square('#00FF00', 'D:20240101000005Z'));
    take([square('#111111', 'D:20240101000004Z')]);
    expect(store.get('s')?.element.attributes.color).toBe('#00FF00');
    take([square('#222222', 'D:20240101000006Z')]);
    expect(store.get('s')?.element.attributes.color).toBe('#222222');
  });
});
