/*
 * Turns three kinds of requests into changes of stored documents. A form with files becomes new
 * documents or fills a cloud document, and a form with a picture replaces a thumbnail. The sync
 * request carries no file: its signed token names one that already waits in storage, and
 * `takeNewContent` puts that file in place of the document's own and records the page change that
 * goes with it. Permissions and file types are checked before the document changes.
 */
import { type PageChange, StoredFile } from '@/xfdf/pageSteps';
import { applyLimitations, withoutExtensionFields } from '../control/limitations';
import { fail } from '../database/errors';
import { addFileChange, isMerge, isNewChange } from '../rooms/pageSteps';
import { json } from '../server/http';
import type { RequestContext } from '../server/RequestContext';
import type { Route } from '../server/routes';
import { isOfType } from '../storage/fileTypes';
import { announceName } from './documentEvents';
import { requirePermission } from './documentLookup';
import { documentView } from './documentView';
import { uploadDestination } from './transfer';
import { isPreview, readFile, storeThumbnail, storeUpload } from './uploads';

/**
 * Text parts under the same name are dropped, so a field that holds only text counts as missing.
 */
const filesOf = (form: FormData, name: string) =>
  form.getAll(name).filter((part): part is File => part instanceof File);
/**
 * A missing field gives an empty string, which callers treat as "not given".
 */
const textOf = (form: FormData, name: string) => String(form.get(name) ?? '');

/**
 * Payload of the signed `upload` token. It ties the two waiting files to one person and one
 * document, and `takeNewContent` compares both.
 */
export type PendingContent = {
  key: string;
  thumbnailKey: string;
  personId: string;
  documentId: string;
};

type NewContent = {
  documentId: string;
  encodedUploadData: string;
  changeId?: string;
  /** Page revision that the file contains. */
  pageRevision?: number;
  /** Type of the stored file or, if pages were merged, the complete page change. */
  pageChange?: string | PageChange;
};

/**
 * Images become PDF files once pages change: `Scan.JPG` turns into `Scan.pdf`, while `Plan.pdf`
 * stays as it is.
 */
const asPdf = (name: string) => name.replace(/\.(png|jpe?g)$/i, '.pdf');

function readPageChange({ pageChange }: Partial<NewContent>, hasAnnounced: boolean): PageChange {
  // Older apps don't send this field. They announce an upload only if nothing but the pages has changed.
  if (!pageChange) return { type: hasAnnounced ? StoredFile.SAME_CONTENT : StoredFile.NEW_CONTENT };
  // A plain string is short for a change with nothing but a type. A merge has to come as an
  // object, because its details are stored with it.
  const change = typeof pageChange === 'string' ? { type: pageChange } : pageChange;
  const isStoredFile = Object.values<string>(StoredFile).includes(change.type);
  return isStoredFile || isMerge(change) ? change : fail('invalid_input', 'This is no change that comes with a file.');
}

/**
 * Replaces the document's file with an uploaded one. Must stay synchronous, so that no other change can come in
 * between.
 */
function takeNewContent(
  call: RequestContext<'live' | 'signedTokens' | 'sockets' | 'storage'>,
  given: Partial<NewContent>,
) {
  const { person, service, session } = call;
  const document = requirePermission(call, given.documentId ?? '', 'changePages');
  const pending = service.signedTokens.read<PendingContent>('upload', given.encodedUploadData ?? '');
  // An unreadable token gives no payload. The first comparison then already differs, so the second
  // never reads from a missing object.
  if (pending?.personId !== person._id || pending.documentId !== document._id) fail('invalid_input');
  // Has to come before the file is read. The first run removes the waiting files, so a repeated
  // request would otherwise fail with `file_not_exists` instead of being answered like the first.
  if (!isNewChange(document, given)) return;
  const change = readPageChange(given, [...document.storing.values()].includes(session?.id ?? ''));
  // A redaction deletes annotations of others.
  if (change.redactedAreas?.length || change.deletedAnnotIds?.length) requirePermission(call, document._id, 'redact');
  const file = service.storage.getAtOnce(pending.key) ?? fail('file_not_exists');
  // The stored type is only a claim, so the bytes have to match it too.
  if (file.mimeType !== 'application/pdf' || !isOfType(file.bytes, file.mimeType)) fail('invalid_file_type');
  const thumbnail = service.storage.getAtOnce(pending.thumbnailKey);
  // Keep the key: apps that have the document open use it to identify the document.
  service.storage.put(document.remoteId, file);
  // Thumbnails get a new key. Otherwise, caches would still show the old one, even with content that was redacted.
  if (thumbnail) storeThumbnail(call, document, thumbnail);
  // The waiting copies may go only now that their content is stored under the document's own keys.
  service.storage.remove(pending.key);
  service.storage.remove(pending.thumbnailKey);
  document.size = file.bytes.length;
  document.mimeType = file.mimeType;
  document.name = asPdf(document.name);
  document.lastModify = Date.now();
  // The sent change is spread first, so that a `userId` or `changeId` inside it can't override
  // these.
  addFileChange(service, document, { ...change, userId: person._id, changeId: given.changeId });
  announceName(service, document);
}

export const uploadRoutes: Route<'faults' | 'live' | 'push' | 'signedTokens' | 'sockets' | 'storage'>[] = [
  {
    method: 'POST',
    path: '/document/upload',
    kind: 'rest',
    handle: async ({ readForm, call, note }) => {
      const form = await readForm();
      note(Object.fromEntries(form));
      // Without a folder, the upload goes to the caller's personal space.
      const destination = uploadDestination(call, textOf(form, 'folderId'), 'PERSONAL', call.person._id);
      // One thumbnail serves all files of the request.
      const [thumbnail] = filesOf(form, 'thumbnails');
      const files = filesOf(form, 'files');
      if (files.length === 0) fail('invalid_input', 'The file is missing.');
      const stored = [];
      for (const file of files) {
        // An empty `documentId` becomes `null`, which makes `storeUpload` create a document
        // instead of looking one up.
        const document = await storeUpload(call, {
          file,
          thumbnail,
          destination,
          documentId: textOf(form, 'documentId') || null,
        });
        stored.push({ document: documentView(call, document) });
      }
      return json(applyLimitations(stored, call.service.faults.hasLimitation), 201);
    },
  },
  {
    method: 'POST',
    path: '/document/upload-thumbnail',
    kind: 'rest',
    handle: async ({ readForm, call, note }) => {
      const form = await readForm();
      note(Object.fromEntries(form));
      // Everybody sees the thumbnail in their lists.
      const document = requirePermission(call, textOf(form, 'documentId'), 'changePages');
      const [thumbnail] = filesOf(form, 'thumbnailFile');
      if (!thumbnail) fail('invalid_input', 'The thumbnail is missing.');
      const picture = await readFile(thumbnail);
      // `storeThumbnail` would clear the old thumbnail and return silently for such a picture.
      // Checking here keeps the old one and tells the app.
      if (!isPreview(picture)) fail('invalid_file_type');
      storeThumbnail(call, document, picture);
      // `storeThumbnail` has just set this new key on the same object.
      return new Response(document.thumbnail);
    },
  },
  {
    method: 'POST',
    path: '/document/v2/sync-file-s3',
    kind: 'rest',
    handle: async ({ readJson, call, note }) => {
      const given = await readJson<NewContent>();
      note(given);
      takeNewContent(call, call.service.faults.hasLimitation('bareFields') ? withoutExtensionFields(given) : given);
      return json({ message: 'Success', statusCode: 200 });
    },
  },
];
