/*
 * Checks how loadStoredAnnotations combines changes that wait in the outbox, because the socket is
 * disconnected, with the stored annotations.
 */
import { socket } from '@/services/socket/socketClient';
import { FakeService, startFeature, user } from '../../../jest/featureStore';
import { changeOutbox } from '../outbox/changeOutbox';
import { loadStoredAnnotations } from './storedAnnotations';

const service = new FakeService();

it('includes annotations drawn offline, unless the pages have changed since', async () => {
  await startFeature();
  jest.mocked(socket.connected).mockReturnValue(false);
  const draw = (annotationId: string, pageRevision: number) =>
    void changeOutbox.deliver({ roomId: 'a', userId: user._id, annotationId, xfdf: 'drawn', pageRevision });
  draw('moved', 2);
  draw('new', 2);
  // Drawn at page revision 1 while the service reports 2, so it must be missing from the result.
  draw('on old pages', 1);
  service.pageRevision = 2;
  // 'moved' is stored and drawn: the drawn version takes over its first place, while 'new' is
  // appended.
  const stored = ['moved', 'old'].map((annotationId) => ({ annotationId, xfdf: 'stored' }));
  service.respondWith({ getAnnotations: { getAnnotations: stored } });
  expect((await loadStoredAnnotations('a')).annotations).toEqual([
    { annotationId: 'moved', xfdf: 'drawn' },
    { annotationId: 'old', xfdf: 'stored' },
    { annotationId: 'new', xfdf: 'drawn' },
  ]);
});
