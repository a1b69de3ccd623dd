import type { Call } from '../server/Call';
import { json } from '../server/http';
import type { Route } from '../server/routes';
import { isOfType } from '../storage/fileTypes';
import { refuse } from '../world/refusal';
import { announceName } from './documentEvents';
import { requireRight } from './documentLookup';
import { documentView } from './documentView';
import { uploadDestination } from './transfer';
import { readFile, storeThumbnail, storeUpload } from './uploads';

const filesOf = (form: FormData, name: string) =>
  form.getAll(name).filter((part): part is File => part instanceof File);
const textOf = (form: FormData, name: string) => String(form.get(name) ?? '');

export type PendingContent = {
  key: string;
  thumbnailKey: string;
  personId: string;
  documentKey: string;
  /** The content that the new one was made from, and how many of the waiting page steps are in it. */
  version: number;
  stepCount: number;
};

const asPdf = (name: string) => name.replace(/\.(png|jpe?g)$/i, '.pdf');

/** The file that somebody put at a signed address becomes the document's content. */
async function takeNewContent(
  call: Call<'live' | 'signedTokens' | 'storage'>,
  documentId: string,
  encodedUploadData: string,
) {
  const { person, service } = call;
  const document = requireRight(call, documentId, 'changePages');
  const pending = service.signedTokens.read<PendingContent>('upload', encodedUploadData);
  if (pending?.personId !== person._id || pending.documentKey !== document.remoteId) refuse('invalid_input');
  if (pending.version !== document.version)
    refuse('unprocessable_error', 'Somebody has stored a newer file meanwhile.');
  const file = (await service.storage.get(pending.key)) ?? refuse('file_not_exists');
  if (file.mimeType !== 'application/pdf' || !isOfType(file.bytes, file.mimeType)) refuse('invalid_file_type');
  const thumbnail = await service.storage.get(pending.thumbnailKey);
  // Under the old key: open apps know the document by it until they load it anew.
  service.storage.put(document.remoteId, file);
  // Under a new one: caches would go on showing the old picture, and with it what is gone from the file.
  if (thumbnail) storeThumbnail(call, document, thumbnail);
  service.storage.remove(pending.key);
  service.storage.remove(pending.thumbnailKey);
  document.size = file.bytes.length;
  document.mimeType = file.mimeType;
  document.name = asPdf(document.name);
  document.version += 1;
  document.filePageCount = undefined;
  document.lastModify = Date.now();
  document.steps = document.steps.slice(document.storing?.stepCount ?? pending.stepCount);
  document.storing = null;
  announceName(service, document);
}

export const uploadRoutes: Route<'live' | 'push' | 'signedTokens' | 'storage'>[] = [
  {
    method: 'POST',
    path: '/document/upload',
    kind: 'rest',
    answer: async ({ readForm, call, note }) => {
      const form = await readForm();
      note(Object.fromEntries(form));
      const destination = uploadDestination(call, textOf(form, 'folderId'), 'PERSONAL', call.person._id);
      const [thumbnail] = filesOf(form, 'thumbnails');
      const files = filesOf(form, 'files');
      if (files.length === 0) refuse('invalid_input', 'The file is missing.');
      const stored = [];
      for (const file of files) {
        const document = await storeUpload(call, {
          file,
          thumbnail,
          destination,
          documentId: textOf(form, 'documentId') || null,
        });
        stored.push({ document: documentView(call, document) });
      }
      return json(stored, 201);
    },
  },
  {
    method: 'POST',
    path: '/document/upload-thumbnail',
    kind: 'rest',
    answer: async ({ readForm, call, note }) => {
      const form = await readForm();
      note(Object.fromEntries(form));
      const document = requireRight(call, textOf(form, 'documentId'), 'mark');
      const [thumbnail] = filesOf(form, 'thumbnailFile');
      if (!thumbnail) refuse('invalid_input', 'The thumbnail is missing.');
      storeThumbnail(call, document, await readFile(thumbnail));
      return new Response(document.thumbnail);
    },
  },
  {
    method: 'POST',
    path: '/document/v2/sync-file-s3',
    kind: 'rest',
    answer: async ({ readJson, call, note }) => {
      const given = await readJson<{ documentId: string; encodedUploadData: string }>();
      note(given);
      await takeNewContent(call, given.documentId ?? '', given.encodedUploadData ?? '');
      return json({ message: 'Success', statusCode: 200 });
    },
  },
];
