/*
 * Answers the GraphQL queries for document lists, single documents and PDF details. The list
 * queries check membership where a Zurava or team is named, then build a filter and leave sorting
 * and paging to `documentPage`. The queries for one document first check access with
 * `requireDocument`, then update the size and only then build the answer.
 */
import { organizationRole, teamRole } from '../database/access';
import { fail } from '../database/errors';
import { type Resolvers, ResultAtPageRevision } from '../server/operations';
import type { RequestContext } from '../server/RequestContext';
import { documentPage, documentsOfTab, isOutsideFolders, type ListInput, type Tab } from './documentLists';
import { requireDocument } from './documentLookup';
import { documentSchema } from './documentSchema';
import { documentView } from './documentView';

/**
 * A key of spaces isn't a search. `documentPage` trims it too, so it would match every name and
 * bring the content of folders into the list.
 */
const isSearch = ({ query }: ListInput) => Boolean(query?.searchKey?.trim());

function listTab(call: RequestContext<'storage'>, input: ListInput & { tab?: Tab; orgId?: string }) {
  const tab = input.tab ?? 'MY_DOCUMENT';
  const belongs = documentsOfTab(call.database, call.person, tab, input.orgId);
  const showsFolderContent = isSearch(input) || tab === 'STARRED' || tab === 'SHARED_WITH_ME';
  return documentPage(
    call,
    input,
    (document) => belongs(document) && (showsFolderContent || isOutsideFolders(document)),
  );
}

export const documentResolvers: Resolvers<'storage'> = {
  schema: documentSchema,
  queries: {
    // The input type of this query has no `orgId`, so the list is that of the personal workspace
    // outside any Zurava.
    getDocuments: ({ input }: { input: ListInput & { tab?: Tab } }, call) => listTab(call, input),

    getOrganizationDocuments: ({ input }: { input: ListInput & { tab?: Tab; orgId: string } }, call) => {
      // The filter for the ORGANIZATION tab compares only locations, not roles, so membership must
      // be checked before listing.
      if (!organizationRole(call.person, call.database.organizations.get(input.orgId))) fail('no_permission');
      return listTab(call, input);
    },

    getOrganizationTeamDocuments: ({ input }: { input: ListInput & { teamId: string } }, call) => {
      if (!teamRole(call.person, call.database.teams.get(input.teamId))) fail('no_permission');
      // Doesn't use `listTab`, because no tab filter compares team ids.
      return documentPage(
        call,
        input,
        (document) =>
          document.location.type === 'ORGANIZATION_TEAM' &&
          document.location.teamId === input.teamId &&
          (isSearch(input) || isOutsideFolders(document)),
      );
    },

    document: async ({ documentId }: { documentId: string }, call) => {
      const document = requireDocument(call, documentId);
      // Must come before the view is built, which copies the size.
      await knowSize(call, documentId);
      // Set before the view is built, so that the answer already contains this access. It also
      // moves the document to the top of the user's lists. Visitors who aren't signed in leave no
      // trace.
      if (call.visitor) document.lastAccess.set(call.visitor._id, Date.now());
      // View and number of page changes are read without an `await` in between, so both describe
      // the same state.
      return new ResultAtPageRevision(documentView(call, document), document.pageChanges.length);
    },

    getPDFInfo: async ({ documentId }: { documentId: string }, call) => {
      // Unlike `document`, this query doesn't count as opening, so the order of the lists stays
      // the same.
      const document = requireDocument(call, documentId);
      await knowSize(call, documentId);
      const { organizations, people, teams } = call.database;
      const { location } = document;
      return {
        organizationName: organizations.get(location.orgId ?? '')?.name ?? '',
        teamName: location.type === 'ORGANIZATION_TEAM' ? teams.get(location.teamId)?.name : '',
        fileName: document.name,
        fileType: document.mimeType,
        fileSize: document.size,
        creator: people.get(document.ownerId)?.name ?? '',
        creationDate: String(document.createdAt),
        modificationDate: String(document.lastModify),
        storage: document.service,
      };
    },
  },
};

/** Updates the document's size, which is unknown until a seeded file has been generated. */
async function knowSize(call: RequestContext<'storage'>, documentId: string) {
  const document = call.database.documents.get(documentId);
  if (document?.service !== 's3') return;
  const file = await call.service.storage.get(document.remoteId);
  // If the storage has no file, the previous size stays.
  if (file) document.size = file.bytes.byteLength;
}
