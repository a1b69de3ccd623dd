/*
 * Checks over HTTP that signed image URLs follow the current access to documents and not only
 * their signature. One user duplicates a document with an image, loses access to the original, and
 * then loses the copy as well. The service is shared by the whole file and started once.
 */
import { type TestApp, TestService } from '../testing/TestApp';

let running: TestService;
beforeAll(async () => {
  running = await TestService.start();
});
afterAll(() => running.service.close());

type Detail = { document: { imageSignedUrls: Record<string, string> } };
const read = 'query ($id: ID!) { document(documentId: $id) { imageSignedUrls } }';
const copy = `mutation ($id: ID!, $own: ID!) {
  duplicateDocument(input: {
    documentId: $id, newDocumentData: { destinationId: $own, destinationType: PERSONAL, documentName: "Copy.pdf" }
  }) { _id }
}`;
const end = `mutation ($id: ID!, $email: String!) {
  removeDocumentPermission(input: { documentId: $id, email: $email }) { statusCode }
}`;

test('serves the images of a copy after the access to its original ends', async () => {
  const email = 'ingrid.solberg@harborpine.example';
  const ingrid: TestApp = await running.signIn(email);
  const maya = await running.signIn('maya.lindqvist@fernhill.example');
  const original = running.documentNamed('Exhibition Catalogue – Proofs.pdf');
  const remoteId = `images/${original._id}/stamp.png`;
  // Stored directly, without an upload. The key must also be in `images`, because that is where
  // the access check looks for it.
  running.service.storage.put(remoteId, { bytes: new Uint8Array([1]), mimeType: 'image/png' });
  original.images.add(remoteId);
  original.annotations.set('stamp', {
    annotationId: 'stamp',
    xfdf: '',
    author: '',
    changedBy: '',
    imageRemoteId: remoteId,
  });

  const { document } = await ingrid.get<Detail>(read, { id: original._id });
  expect((await fetch(document.imageSignedUrls[remoteId])).status).toBe(200);

  const { duplicateDocument } = await ingrid.get<{ duplicateDocument: { _id: string } }>(copy, {
    id: original._id,
    own: ingrid.id,
  });
  await maya.get(end, { id: original._id, email });
  const copied = await ingrid.get<Detail>(read, { id: duplicateDocument._id });
  // The original no longer gives this user a role, so access now comes from the copy alone.
  expect((await fetch(copied.document.imageSignedUrls[remoteId])).status).toBe(200);

  // The original still holds the image, but no remaining holder admits the user. The first URL,
  // which worked before, is now refused.
  running.service.database.documents.delete(duplicateDocument._id);
  expect((await fetch(document.imageSignedUrls[remoteId])).status).toBe(403);
});
