/*
 * Applies a notification about a changed role and follows it through the sagas to a fake service
 * and back into the store.
 */
import { documentSharingSagas } from '@/sharing/documentSharingSaga';
import { setDocumentDetail } from '@/state/document/documentSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { NotiDocument } from '@/state/notification/notificationEnums';
import { FakeService, flushPromises, startFeature } from '../../jest/featureStore';
import { applyNotificationEffects } from './notificationEffects';

it('shows a new role of the user in the list of members too', async () => {
  // The effect only runs while a share screen is open, and this makes one of them match.
  jest.spyOn(NavigationService, 'checkMatchScreen').mockImplementation((name) => name === 'share_document_org');
  const service = new FakeService();
  const members = [{ userId: 'me', email: 'maya@fernhill.example', permission: 'editor' }];
  service.respondWith({
    document: { document: { _id: 'a' } },
    getFullShareesDocument: { internalMemberPayload: { members } },
  });
  const store = await startFeature(documentSharingSagas);
  // The id must equal that of the notification's entity, or the effect treats the document as not
  // open.
  store.dispatch(setDocumentDetail({ _id: 'a', isPersonal: false }));
  const entity = { id: 'a', name: 'a.pdf', type: 'document' };
  const notificationType = 'DocumentNotification';
  applyNotificationEffects({ _id: 'n', notificationType, actionType: NotiDocument.UPDATE_USER_PERMISSION, entity });
  // The effect only dispatches the request, and the answer arrives in later promise steps.
  await flushPromises();
  expect(store.getState().document.shareesDocument).toEqual(members);
});
