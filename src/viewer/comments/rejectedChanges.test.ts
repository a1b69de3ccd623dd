/*
 * Tests what happens to changes that the server rejects or that haven't been sent yet. Changes
 * enter through the session's exporter, and the fake service or the app state then decides their
 * fate.
 */
import { AppState } from 'react-native';
import { ToastService } from '@/services/dialogs/toastService';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { FakeService, flushPromises } from '../../../jest/featureStore';
import { openSession, xfdf } from '../../../jest/viewerSession';
import { revertRejectedChanges, startOutbox } from './rejectedChanges';

const service = new FakeService();
const square = (name: string, color: string, action = 'modify') =>
  xfdf(`<${action}><square name="${name}" page="0" color="${color}"/></${action}>`);

it('restores the stored annotations after rejected changes, and shows one error', async () => {
  const { exporter, session, store, viewer } = await openSession();
  const told = jest.spyOn(ToastService, 'error');
  // Both are needed: the outbox reports rejections, and the session's handler restores the
  // annotations.
  const stops = [startOutbox(), revertRejectedChanges(session)];
  service.respondWith({ getAnnotations: { getAnnotations: [{ annotationId: 'kept', xfdf: square('kept', 'blue') }] } });
  exporter.export({ xfdfCommand: square('kept', 'red') });
  exporter.export({ xfdfCommand: square('new', 'red', 'add') });
  exporter.export({ xfdfCommand: square('taken', 'red', 'add') });
  // In order of export, kept and new are rejected and taken is accepted.
  for (const [index, statusCode] of [403, 403, 200].entries()) {
    (service.emitted[index][2] as (answer: object) => void)({ message: '', statusCode });
  }
  while (viewer.told('importAnnotationCommand').length === 0) await flushPromises();

  // One call with both IDs shows that the rejections were handled together. The accepted
  // annotation isn't reset.
  expect(viewer.told('resetAnnotations')).toEqual([[['kept', 'new']]]);
  const { normalAnnotationsObject } = store.getState().viewer;
  expect(Object.keys(normalAnnotationsObject).sort()).toEqual(['kept', 'taken']);
  expect(normalAnnotationsObject.kept.xfdf).toContain('blue');
  expect(told).toHaveBeenCalledTimes(1);
  // The handlers live at module level, so they would otherwise stay active in the next test.
  for (const stop of stops) stop();
});

it('saves an unsent annotation on the device as soon as the user leaves the app', async () => {
  const watch = jest.spyOn(AppState, 'addEventListener');
  const { exporter } = await openSession();
  const stop = startOutbox();
  // Written after the outbox has started, this entry stands for a change it doesn't know. The
  // pattern below requires that saving keeps it, ahead of the new one.
  LocalStorageService.save(StorageKey.unsentChanges, JSON.stringify([{ changeId: 'elsewhere' }]));
  exporter.export({ xfdfCommand: square('last', 'red', 'add') });
  for (const [, tell] of watch.mock.calls) tell('background');
  expect(LocalStorageService.getString(StorageKey.unsentChanges)).toMatch(/elsewhere.*last/);
  stop();
});
