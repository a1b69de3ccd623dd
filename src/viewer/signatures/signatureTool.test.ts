/*
 * Tests deleting saved signatures by position while the account's list differs from the one the
 * viewer was given. The account is a variable that the test changes between two deletions, and a
 * replaced `dispatch` answers the list and deletion actions directly.
 */
import { ToastService } from '@/services/dialogs/toastService';
import { deleteDefaultSignatures, getUserSignatureSignedUrls } from '@/state/authentication/authenticationSlice';
import { FakeService, flushPromises } from '../../../jest/featureStore';
import { openSession } from '../../../jest/viewerSession';
import { savedSignatures } from './signatureTool';

it('deletes the selected signature even if another device has changed the list', async () => {
  const { session, store, viewer } = await openSession();
  // The list as the account has it. `read` looks at it at call time, so a later assignment changes
  // the next answer.
  let held = ['a', 'b', 'c'];
  const read = () => held.map((remoteId) => ({ remoteId, presignedUrl: `/${remoteId}` }));
  new FakeService().respondWith({ getUserSignatureSignedUrls: () => ({ getUserSignatureSignedUrls: read() }) });
  const deleted: number[][] = [];
  // The mock doesn't pass actions on, so no reducer or other store logic runs for them.
  jest.spyOn(store, 'dispatch').mockImplementation((action: unknown) => {
    if (getUserSignatureSignedUrls.match(action)) action.payload.callBackSuccess?.(read());
    if (deleteDefaultSignatures.match(action)) {
      deleted.push(action.payload.signatures);
      // Each deletion is recorded, then answered as failed.
      action.payload.callBackFailure?.();
    }
    return action as never;
  });
  const toast = jest.spyOn(ToastService, 'error').mockImplementation();
  const { onGetUserListSignature, onDeleteSignature } = savedSignatures(session).eventHandlers ?? {};
  onGetUserListSignature?.({} as never);
  await flushPromises();

  onDeleteSignature?.({ onSignatureChangeValue: [0] } as never);
  await flushPromises();
  expect(toast).toHaveBeenCalledTimes(1);
  expect(viewer.told('saveSignatureAndroid').at(-1)).toEqual([{ a: '/a', b: '/b', c: '/c' }]);

  // Another device has deleted a signature.
  held = ['b', 'c'];
  // Position 2 is c in the viewer's list a, b, c. In the held list b, c, the same signature is at
  // position 1.
  onDeleteSignature?.({ onSignatureChangeValue: [2] } as never);
  await flushPromises();
  expect(deleted).toEqual([[0], [1]]);
});
