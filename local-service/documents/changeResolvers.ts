import { checkedName } from '../database/checkedName';
import type { OwnerType } from '../database/records';
import { done, type Resolvers } from '../server/operations';
import { changeSchema } from './changeSchema';
import { announceName, announceStar, documentSubscriptions } from './documentEvents';
import { requireDocument } from './documentLookup';
import { leaveDocuments, removeDocuments } from './removal';
import { copyDocument, destinationOf, folderDestination, moveDocuments } from './transfer';

type File = { file?: Blob };
type NewDocumentData = {
  destinationId: string;
  destinationType: OwnerType;
  documentName: string;
  notifyUpload?: boolean;
};
/** `clientId` is the id of the user, Zurava or team on whose behalf documents are removed. */
type Removal = { clientId?: string; isNotify?: boolean };
type Move = { documentIds: string[]; isNotify?: boolean };

export const changeResolvers: Resolvers<'live' | 'push' | 'storage' | 'sockets' | 'settings'> = {
  schema: changeSchema,
  mutations: {
    renameDocument: ({ input }: { input: { documentId: string; newDocumentName: string } }, call) => {
      const document = requireDocument(call, input.documentId, 'SHARER');
      document.name = checkedName(input.newDocumentName);
      document.lastModify = Date.now();
      announceName(call.service, document);
      return done;
    },

    starDocument: ({ input }: { input: { documentId: string } }, call) => {
      const { person, service } = call;
      const document = requireDocument(call, input.documentId);
      if (!document.stars.delete(person._id)) document.stars.add(person._id);
      announceStar(service, document, person);
      return done;
    },

    deleteDocument: ({ input }: { input: { documentId: string } & Removal }, call) => {
      removeDocuments(call, [input.documentId], input);
      return done;
    },

    deleteMultipleDocument: ({ input }: { input: { documentIds: string[] } & Removal }, call) => {
      removeDocuments(call, input.documentIds, input);
      return done;
    },

    deleteSharedDocuments: ({ input }: { input?: { documentIds: string[] } }, call) => {
      leaveDocuments(call, input?.documentIds ?? []);
      return done;
    },

    duplicateDocument: (
      { input, file }: { input: { documentId: string; newDocumentData: NewDocumentData } } & File,
      call,
    ) => {
      const { destinationId, destinationType, documentName, notifyUpload } = input.newDocumentData;
      const destination = destinationOf(call, destinationType, destinationId);
      return copyDocument(call, input.documentId, checkedName(documentName), destination, {
        file,
        isNotify: notifyUpload,
      });
    },

    duplicateDocumentToFolder: (
      {
        input,
        file,
      }: { input: { documentId: string; folderId: string; documentName: string; notifyUpload?: boolean } } & File,
      call,
    ) =>
      copyDocument(call, input.documentId, checkedName(input.documentName), folderDestination(call, input.folderId), {
        file,
        isNotify: input.notifyUpload,
      }),

    moveDocuments: async (
      { input, file }: { input: Move & { destinationId: string; destinationType: OwnerType } } & File,
      call,
    ) => {
      const destination = destinationOf(call, input.destinationType, input.destinationId);
      await moveDocuments(call, input.documentIds, destination, { file, isNotify: input.isNotify });
      return done;
    },

    moveDocumentsToFolder: async ({ input, file }: { input: Move & { folderId: string } } & File, call) => {
      const destination = folderDestination(call, input.folderId);
      await moveDocuments(call, input.documentIds, destination, { file, isNotify: input.isNotify });
      return done;
    },
  },
  subscriptions: documentSubscriptions,
};
