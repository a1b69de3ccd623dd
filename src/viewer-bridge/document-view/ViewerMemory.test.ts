/*
 * Checks which URLs `ViewerMemory` accepts as images after it has forwarded calls with addresses
 * in different forms.
 */
import { ViewerMemory } from './ViewerMemory';

it('allows only images from the hosts of the document and its stored images', async () => {
  const memory = new ViewerMemory();
  const call = async () => undefined;
  // Only the origin is remembered, so the signed URL of `/a` also allows `/b`.
  await memory.forwardCall(call, false, 'getImageSignedUrls', { a: 'https://pictures.example/a?signed=1' });
  await memory.forwardCall(call, false, 'saveSignature', ['https://people.example/signature']);
  // Not an image operation, so its argument adds no origin.
  await memory.forwardCall(call, false, 'findText', 'https://elsewhere.example/');
  const isAllowed = (url: string) => memory.isImageOfDocument(url, 'https://files.example/document');
  const allowed = ['https://pictures.example/b', 'https://people.example/c', 'https://FILES.example/d'];
  const others = ['https://elsewhere.example/', 'https://files.example.evil.example/', 'file:///data/store', ''];
  expect(allowed.map(isAllowed)).toEqual([true, true, true]);
  expect(others.map(isAllowed)).toEqual([false, false, false, false]);
});
