/*
 * Exercises the viewer features as they behave on iOS: importing annotations in batches, saving
 * signatures, and exporting stamps whose images have to be stored first. A fake service records
 * what is emitted and answers requests, while the file store is stubbed so that each test decides
 * how an upload ends. The tests then compare what the service received with what the viewer was
 * told. Service and stubs are shared, so they are reset before each test.
 */
import { fileStore } from '@/platform/files/fileStore';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import type { getUserSignatureSignedUrls } from '@/state/authentication/authenticationSlice';
import { updateDocumentDetail } from '@/state/document/documentSlice';
import { PDFCore } from '@/xfdf/pdfCore';
import { FakeService, flushPromises } from '../../jest/featureStore';
import { openSession, xfdf } from '../../jest/viewerSession';
import type { AnnotationExporter } from './annotations/annotationExport';
import { importFirstAnnotations } from './annotations/annotationImport';
import { StampConversion } from './annotations/storedStamps';
import { revertRejectedChanges, startOutbox } from './comments/rejectedChanges';
import { savedSignatures } from './signatures/signatureTool';

// Jest lifts these mocks above the imports, so modules that read the platform while loading
// already see iOS.
jest.mock('@/platform/platformInfo', () => ({
  ...jest.requireActual('@/platform/platformInfo'),
  isIOS: true,
  isAndroid: false,
}));
jest.mock('@/services/requestHelpers', () => ({
  ...jest.requireActual('@/services/requestHelpers'),
  // Waits between steps end at once, so the tests don't spend real time on them.
  delay: async () => {},
}));
jest.mock('@/platform/files/imageResizer', () => ({
  resizeImage: async () => ({ uri: 'file:///small.png', size: 1 }),
}));

const service = new FakeService();
const putFile = jest.spyOn(fileStore, 'putFile');
jest.spyOn(fileStore, 'copy').mockResolvedValue();
jest.spyOn(fileStore, 'remove').mockResolvedValue();
const url = 'https://storage.example/picture?signed';

beforeEach(() => {
  // Emptied in place, because the tests share one service and read its messages by index.
  service.emitted.length = 0;
  // A full reset also drops one-time answers that an earlier test queued but didn't use. Uploads
  // then succeed unless a test says otherwise.
  putFile.mockReset().mockResolvedValue({ status: 200, body: '' });
  service.respondWith({
    getPresignedUrlForDocumentImage: {
      getPresignedUrlForDocumentImage: { remoteId: 'new', putSignedUrl: 'put', getSignedUrl: url },
    },
  });
});

/**
 * The custom data is JSON inside an XML attribute, so its quotes are escaped. A remoteId of
 * 'known' reads as {"remoteId":"known"} once parsed.
 */
const stamp = (id: string, picture: string, remoteId = '') =>
  `<stamp name="${id}" page="0"><trn-custom-data bytes="{&quot;remoteId&quot;:&quot;${remoteId}&quot;}"/><imagedata>${picture}</imagedata></stamp>`;
const adding = (annotations: string) => xfdf(`<add>${annotations}</add><modify/><delete/>`);
const inline = 'data:image/png;base64,AAAA';

const changing = (annotations: string) => xfdf(`<add/><modify>${annotations}</modify><delete/>`);

/**
 * Resolves to whatever the exporter passes to its callback, so a test that expects undefined
 * checks that it reported nothing.
 */
const exportStamp = (exporter: AnnotationExporter, xfdfCommand = adding(stamp('a', inline))) =>
  new Promise((onDone) => exporter.export({ xfdfCommand }, onDone));

// Each expected batch is its size followed by three flags. With at most 400 per batch, 801
// annotations go out as 400, 400 and 1.
it.each([
  [1, [[1, true, true, false]]],
  [400, [[400, true, true, true]]],
  [
    801,
    [
      [400, true, false, true],
      [400, true, true, true],
      [1, true, true, true],
    ],
  ],
])('imports %d annotations in batches, and disables editing meanwhile', async (count, batches) => {
  const { session, store, viewer } = await openSession();
  const newAnnotations = Array.from({ length: count }, (_, index) => ({
    annotationId: `a${index}`,
    xfdf: adding(`<ink name="a${index}" page="0"/>`),
  }));
  store.dispatch(updateDocumentDetail({ _id: 'doc', newAnnotations }));
  await importFirstAnnotations(session.annotations);
  const told = viewer
    .told('importAnnotationCommand')
    .map(([commands, ...flags]) => [(commands as string[]).length, ...flags]);
  // The bridge adds this flag if it is omitted, as for a single command.
  expect(told.map((call) => (call.length === 4 ? call : [...call, false]))).toEqual(batches);
  expect(viewer.told('setIsEditable')).toEqual([[false], [true]]);
  expect(store.getState().app.loading).toBe(false);
});

it('hides the loading notice if the viewer fails to save the signatures', async () => {
  const { session, store, viewer } = await openSession({}, { saveSignatureIOS: new Error('Gone') });
  // Spied on only after the session has opened, so the first recorded call is the signature
  // request.
  const dispatched = jest.spyOn(store, 'dispatch');
  savedSignatures(session).eventHandlers?.onGetUserListSignature?.({} as never);
  const request = dispatched.mock.calls[0][0] as ReturnType<typeof getUserSignatureSignedUrls>;
  // The test answers the request itself, through the callback that the action carries.
  request.payload.callBackSuccess?.([{ remoteId: 'r', presignedUrl: url }]);
  // The notice has to be visible first, or the later check that it is hidden would prove nothing.
  expect(store.getState().authentication.loadingSyncSignature.isVisible).toBe(true);
  await flushPromises();
  expect(store.getState().authentication.loadingSyncSignature.isVisible).toBe(false);
  expect(viewer.told('setIsAlreadyGotListUserSignatures')).toEqual([[false]]);
});

it('sends a stamp with the URL of its image', async () => {
  const { exporter, session } = await openSession();
  expect(await exportStamp(exporter)).toBeUndefined();
  // An emitted entry holds the event, its payload and the callback for the answer, in this order.
  const payload = service.emitted[0][1] as { xfdf: string };
  expect(payload).toMatchObject({ imageRemoteId: 'new', annotationType: 'Stamp', annotationAction: 'add' });
  // The embedded data has been replaced by the signed URL, so the message doesn't carry the
  // picture itself.
  expect(PDFCore.getBase64FromXfdf(payload.xfdf)).toBe(url);
  expect(session.viewer.document.imageSignedUrls).toEqual({ new: url });
});

// With 403 and then 200, the user agrees to another attempt and one message is sent. With 403
// alone, the user declines and the stamp is deleted.
it.each([
  ['tries again', [403, 200], 1, 0],
  ['deletes the stamp', [403], 0, 1],
])('asks the user if the image of a new stamp is rejected, and %s', async (_name, statuses, sent, deleted) => {
  const { exporter, viewer } = await openSession();
  for (const status of statuses) putFile.mockResolvedValueOnce({ status, body: '' });
  const ask = jest.spyOn(ConfirmModalService, 'show').mockReset();
  if (statuses.length > 1) ask.mockResolvedValue('PressedYes');
  else ask.mockRejectedValue(undefined);
  await exportStamp(exporter);
  expect(service.emitted).toHaveLength(sent);
  expect(viewer.told('deleteAnnotations')).toHaveLength(deleted);
  // The stamp has to be selectable again at the end, whichever way the user decided.
  expect(viewer.told('setAnnotationSelectable').at(-1)).toEqual(['a', true]);
});

it('keeps an existing stamp if its image cannot be stored', async () => {
  const { exporter, viewer } = await openSession();
  putFile.mockResolvedValueOnce({ status: 403, body: '' });
  jest.spyOn(ConfirmModalService, 'show').mockReset().mockRejectedValue(undefined);
  // The stamp comes as a modification, so it existed before, and declining must not delete it.
  await exportStamp(exporter, changing(stamp('a', inline)));
  expect(viewer.told('deleteAnnotations')).toEqual([]);
  // The viewer gets the picture back instead. Page 0 in the XFDF is page 1 for the viewer.
  expect(viewer.told('setStampImageData')).toEqual([['a', 1, inline]]);
});

it('sends a changed stamp whose image is only in the file', async () => {
  const { exporter } = await openSession();
  // Without image data there is nothing to upload, so the change is sent as it is.
  expect(await exportStamp(exporter, changing('<stamp name="a" page="0"/>'))).toBeUndefined();
  expect(service.emitted).toHaveLength(1);
  expect(putFile).not.toHaveBeenCalled();
});

it('refreshes the URLs of stored images, and uploads embedded ones', async () => {
  const { exporter, session, viewer } = await openSession({ imageSignedUrls: { known: 'https://fresh' } });
  // Stamp a has a known id with an outdated URL, b an id that the document lacks, d a URL on
  // another host, and c an embedded picture.
  const commands = [
    adding(stamp('a', 'https://expired', 'known') + stamp('b', 'https://fresh/b', 'unknown')),
    adding(stamp('d', 'https://elsewhere/d', 'foreign')),
    adding(stamp('c', inline)),
  ];
  const conversion = new StampConversion(session.viewer, exporter);
  const transformed = await conversion.beforeImport(commands);
  expect(transformed[0]).toContain('https://fresh');
  // The URL of b is added to the document's record, while d leaves no entry there.
  expect(session.viewer.document.imageSignedUrls).toEqual({ known: 'https://fresh', unknown: 'https://fresh/b' });
  // The upload of c waits until the import is over, and reaches the service as a modification of
  // an existing stamp.
  await conversion.afterImport();
  expect(viewer.told('getCustomDataForAnnotation')[0]).toEqual(['c', 1, 'remoteId']);
  expect(service.emitted.map(([, payload]) => payload)).toMatchObject([
    { annotationId: 'c', annotationAction: 'modify' },
  ]);
});

it.each([
  ['its custom data', '/photos/1.png', inline, [inline]],
  ['its image data', '', '/app/:image/png;/../photos/1.png', []],
])('reads no local file that a stamp names in %s', async (_name, path, picture, read) => {
  const { exporter, session } = await openSession();
  jest.mocked(fileStore.copy).mockClear();
  // Only the first brace is replaced, which opens the JSON, so the path becomes a property in
  // front of remoteId.
  const named = stamp('e', picture).replace('{', `{&quot;stampImageLocalPath&quot;:&quot;${path}&quot;,`);
  const conversion = new StampConversion(session.viewer, exporter);
  await conversion.beforeImport([adding(named)]);
  await conversion.afterImport();
  // In the first case only the embedded picture is copied, not the named path. In the second, the
  // text merely resembles image data, and nothing is copied.
  expect(jest.mocked(fileStore.copy).mock.calls.map(([from]) => from)).toEqual(read);
});

it('reverts a rejected stamp change only after the change with its image has been sent', async () => {
  const { exporter, session, viewer } = await openSession({ _id: 'stamped' });
  const stops = [startOutbox(), revertRejectedChanges(session)];
  service.respondWith({ getAnnotations: { getAnnotations: [] } });
  let finishUpload = (_answer: { status: number; body: string }) => {};
  putFile.mockReturnValueOnce(
    new Promise((resolve) => {
      // The promise runs this function immediately, so finishUpload is the real one before the
      // export starts.
      finishUpload = resolve;
    }),
  );
  // This change has no image and is sent at once, while the next one waits for its upload.
  exporter.export({ xfdfCommand: changing('<stamp name="a" page="0"/>') });
  const stored = exportStamp(exporter, changing(stamp('a', inline)));
  const answer = (index: number, statusCode: number) =>
    (service.emitted[index][2] as (answer: object) => void)({ message: '', statusCode });
  // The first change is rejected while the second is still uploading.
  answer(0, 500);
  // Many turns give a premature revert time to show up, so the empty list below means that it is
  // really waiting.
  for (let turn = 0; turn < 20; turn += 1) await flushPromises();
  expect(viewer.told('resetAnnotations')).toEqual([]);
  finishUpload({ status: 200, body: '' });
  await stored;
  answer(1, 200);
  // The revert may come only now that the second change has been sent and accepted.
  while (viewer.told('resetAnnotations').length === 0) await flushPromises();
  for (const stop of stops) stop();
});
