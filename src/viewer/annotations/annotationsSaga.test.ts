/*
 * Runs the annotation sagas against a fake service: annotations of document 'a' are loaded while
 * 'b' is open. The callback must get just the readable items, and the detail of 'b' must stay as
 * it was.
 */
import * as slice from '@/state/document/documentSlice';
import { FakeService, flushPromises, startFeature } from '../../../jest/featureStore';
import { annotationsSagas } from './annotationsSaga';

const service = new FakeService();
const annotations = [{ annotationId: 'a', xfdf: '<xfdf/>' }];

it('ignores unreadable annotations, and does not change a document that was opened meanwhile', async () => {
  const store = await startFeature(annotationsSagas);
  const callbackSuccess = jest.fn();
  // Three shapes to drop: a null item, one without an ID and one without xfdf.
  const unreadable = [null, { annotationId: null, xfdf: '<xfdf/>' }, { annotationId: 'empty', xfdf: null }];
  service.respondWith({ getAnnotations: { getAnnotations: [...unreadable, ...annotations] } });
  store.dispatch(slice.setDocumentDetail({ _id: 'b' }));
  store.dispatch(slice.getNewAnnotationsByDocumentId({ documentId: 'a', callbackSuccess }));
  await flushPromises();
  expect(store.getState().document.documentDetail).toEqual({ _id: 'b' });
  expect(callbackSuccess).toHaveBeenCalledWith(annotations);
});
