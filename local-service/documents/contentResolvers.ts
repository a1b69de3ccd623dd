import { canBookmark } from '@/xfdf/viewerPermissions';
import { documentRole, organizationRole, ownerOf, ownRole, peopleOfDocument } from '../database/access';
import { fail } from '../database/errors';
import { newDocument } from '../database/newRecords';
import type { DocumentLocation, Person, StoredDocument } from '../database/records';
import { aboutDocument, notify } from '../notifications/notify';
import { findByUrl } from '../organizations/organizationUrl';
import { currentPageIndex } from '../rooms/pageSteps';
import { done, type Resolvers, ResultAtPageRevision } from '../server/operations';
import type { RequestContext } from '../server/RequestContext';
import { sampleForm } from '../storage/samples';
import { ownDriveDocuments, registerCloudDocument, type ThirdPartyDocument } from './cloudDocuments';
import { contentSchema } from './contentSchema';
import { announceDocument } from './documentEvents';
import { hasPermission, readersAmong, requireDocument, requirePermission } from './documentLookup';
import { bookmarksOf, documentView } from './documentView';
import { uploadDestination } from './transfer';
import type { PendingContent } from './uploadRoutes';
import { sortParts, storeUpload } from './uploads';

type Files = { files: unknown[] };
type BookmarkChange = { page: number; message: string };

const extensionOf = (mimeType: string) => {
  const ending = mimeType.split('/').at(-1)?.toLowerCase() ?? '';
  return /^(png|jpe?g)$/.test(ending) ? ending : fail('invalid_file_type');
};

const signedUrlsFor = ({ origin, person, service }: RequestContext<'storage'>, remoteId: string) => ({
  remoteId,
  putSignedUrl: service.storage.sign(origin, remoteId, 'PUT', person._id),
  getSignedUrl: service.storage.sign(origin, remoteId, 'GET', person._id),
});

function mentionCandidates({ database }: RequestContext, document: StoredDocument): Person[] {
  const owner = ownerOf(database, document);
  return [...new Set([...(owner ? [owner] : []), ...peopleOfDocument(database, document)])];
}

/** Returns the location for new forms: for free accounts, the user's space in the last used Zurava. */
function workingLocation({ person, database }: RequestContext): DocumentLocation {
  const organization = findByUrl(database, person.lastAccessedOrgUrl);
  const isInZurava = person.paymentType === 'FREE' && organizationRole(person, organization) !== null;
  return { type: 'PERSONAL', personId: person._id, ...(isInZurava && { orgId: organization?._id }) };
}

/** Removed bookmarks are sent with an empty message, because the app ignores missing ones. */
function bookmarkEvent(document: StoredDocument, removed: number[], person: Person) {
  const gone = removed.map((page) => ({ page, bookmark: [{ email: person.email, message: '' }] }));
  const bookmarks = [...bookmarksOf(document, person), ...gone];
  return new ResultAtPageRevision({ bookmarks }, document.pageChanges.length);
}

export const contentResolvers: Resolvers<'live' | 'push' | 'signedTokens' | 'storage'> = {
  schema: contentSchema,
  queries: {
    getAnnotations: ({ documentId }: { documentId: string }, call) => {
      const { annotations, fieldValues, pageChanges } = requireDocument(call, documentId);
      return new ResultAtPageRevision([...annotations.values(), ...fieldValues.values()], pageChanges.length);
    },

    getPresignedUrlForDocumentImage: ({ input }: { input: { documentId: string; mimeType: string } }, call) => {
      const document = requirePermission(call, input.documentId, 'annotate');
      const folder = `images/${document._id}`;
      return signedUrlsFor(call, call.service.storage.newKey(folder, extensionOf(input.mimeType)));
    },

    getCreatedSignaturePresignedUrl: ({ fileType }: { fileType: string }, call) => {
      const { person, service } = call;
      const remoteId = service.storage.newKey(`signatures/${person._id}`, extensionOf(fileType));
      return {
        ...signedUrlsFor(call, remoteId),
        encodeSignatureData: service.signedTokens.sign('signature', { remoteId, personId: person._id }),
      };
    },

    /** Returns upload URLs for a new version. It replaces the document's file only once the app confirms the upload. */
    getPresignedUrlForUploadDoc: ({ input }: { input: { documentKey?: string } }, call) => {
      const { origin, person, service, database } = call;
      const found = [...database.documents.values()].find(
        (each) => each.service === 's3' && each.remoteId === input.documentKey,
      );
      const document = requirePermission(call, found?._id ?? fail('document_not_found'), 'changePages');
      const key = service.storage.newKey('pending');
      const thumbnailKey = service.storage.newKey('pending');
      const uploadTarget = (pendingKey: string) => ({
        url: service.storage.sign(origin, pendingKey, 'PUT', person._id),
        fields: { key: pendingKey },
      });
      return {
        document: uploadTarget(key),
        thumbnail: uploadTarget(thumbnailKey),
        encodedUploadData: service.signedTokens.sign('upload', {
          key,
          thumbnailKey,
          personId: person._id,
          documentId: document._id,
        } satisfies PendingContent),
      };
    },

    getMentionList: (
      { input }: { input: { documentId: string; searchKey?: string; excludeUserIds?: string[] } },
      call,
    ) => {
      const words = (input.searchKey ?? '').trim().toLowerCase();
      const document = requireDocument(call, input.documentId);
      // Invited users may always see who comments. Users with only a link may if they can comment themselves.
      const isInvited = ownRole(call.database, call.person, document) !== null;
      if (!isInvited && !hasPermission(call, document, 'annotate')) return { mentionList: [] };
      const candidates = mentionCandidates(call, document)
        .filter(({ _id }) => !input.excludeUserIds?.includes(_id))
        .filter(({ name, email }) => `${name} ${email}`.toLowerCase().includes(words));
      return { mentionList: candidates };
    },

    checkThirdPartyStorage: ({ remoteIds }: { remoteIds: string[] }, call) =>
      ownDriveDocuments(call)
        .filter(({ remoteId }) => remoteIds.includes(remoteId))
        .map(({ location, folderId, remoteId }) => ({
          organization: call.database.organizations.get(location.orgId ?? '') ?? null,
          folder: call.database.folders.get(folderId ?? '') ?? null,
          remoteId,
        })),
  },
  mutations: {
    updateBookmarks: (
      { input }: { input: { documentId: string; bookmarks: BookmarkChange[] } },
      call,
      { pageRevision },
    ) => {
      const { person, service, database } = call;
      const document = requireDocument(call, input.documentId);
      if (!canBookmark(documentRole(database, person, document) ?? '', document.link.permission)) fail('no_permission');
      const bookmarks = input.bookmarks.flatMap(({ page, message }) => {
        const pageIndex = currentPageIndex(document, page - 1, pageRevision);
        if (pageIndex !== undefined) return { page: pageIndex + 1, message };
        // A bookmark to remove is already gone if its page was deleted.
        return message ? fail('page_deleted') : [];
      });
      for (const { page, message } of bookmarks) {
        const items = document.bookmarks.get(page) ?? new Map<string, string>();
        if (message) items.set(person.email, message);
        else items.delete(person.email);
        if (items.size > 0) document.bookmarks.set(page, items);
        else document.bookmarks.delete(page);
      }
      const removed = bookmarks.filter(({ message }) => !message).map(({ page }) => page);
      service.live.publish('updateBookmark', person._id, bookmarkEvent(document, removed, person), document._id);
      return done;
    },

    confirmUpdatingAnnotOfAnother: ({ input }: { input?: { documentId: string; authorEmails: string[] } }, call) => {
      if (!input) return fail('invalid_input');
      const document = requirePermission(call, input.documentId, 'annotate');
      notify(call.service, readersAmong(call, document, input.authorEmails), 'updateAnnotationOfAnother', {
        actor: call.person,
        entity: aboutDocument(document),
      });
      return done;
    },

    createDocuments: ({ input }: { input: { documents: ThirdPartyDocument[]; folderId?: string | null } }, call) => {
      const destination = uploadDestination(call, input.folderId, 'PERSONAL', call.person._id);
      const documents = input.documents.map((given) => registerCloudDocument(call, given, destination));
      return { ...done, documents };
    },

    uploadThirdPartyDocuments: (
      { input }: { input: { orgId: string; documents: ThirdPartyDocument[]; folderId?: string | null } },
      call,
    ) => {
      const destination = uploadDestination(call, input.folderId, 'PERSONAL', input.orgId);
      return input.documents.map((given) => documentView(call, registerCloudDocument(call, given, destination)));
    },

    createPDFForm: async ({ input }: { input: { _id: string; formStaticPath?: string } }, call) => {
      const { person, service, database } = call;
      const title =
        (input.formStaticPath ?? '')
          .split('/')
          .at(-1)
          ?.replace(/\.pdf$/i, '') || 'Form';
      const file = await sampleForm(title);
      const remoteId = service.storage.newKey('documents', 'pdf');
      service.storage.put(remoteId, file);
      const document = newDocument(database, {
        name: `${title}.pdf`,
        ownerId: person._id,
        location: workingLocation(call),
        remoteId,
        size: file.bytes.length,
      });
      announceDocument(service, document);
      return { documentId: document._id };
    },

    uploadDocumentToOrganization: async (
      { orgId, files, isNotify, folderId }: Files & { orgId: string; isNotify?: boolean; folderId?: string },
      call,
    ) => {
      const destination = uploadDestination(call, folderId, 'ORGANIZATION', orgId);
      return documentView(call, await storeUpload(call, { ...sortParts(files), destination, isNotify }));
    },

    uploadDocumentToPersonal: async (
      { input, files }: Files & { input: { orgId?: string; folderId?: string; documentId?: string } },
      call,
    ) => {
      const { documentId, folderId, orgId } = input;
      const destination = uploadDestination(call, folderId, 'PERSONAL', orgId || call.person._id);
      return documentView(call, await storeUpload(call, { ...sortParts(files), destination, documentId }));
    },

    uploadDocumentToOrgTeam: async (
      { teamId, files, folderId }: Files & { teamId: string; folderId?: string },
      call,
    ) => {
      const destination = uploadDestination(call, folderId, 'ORGANIZATION_TEAM', teamId);
      return documentView(call, await storeUpload(call, { ...sortParts(files), destination, isNotify: true }));
    },
  },
  subscriptions: {
    updateBookmark: {
      key: ({ input }: { input: { documentId: string } }) => input.documentId,
      view: (news: ReturnType<typeof bookmarkEvent>) => news,
    },
  },
};
