import { dispatch } from '@/services/storeAccess';
import type { DocType } from '@/state/document/documentEnums';
import { addDocsListAfterUpload } from '@/state/document/documentSlice';
import type { DocumentData } from '@/state/records';
import { withUploadedThumbnail } from '@/upload/uploadThumbnail';

const GROUP_SIZE = 5;

interface QueuedUpload {
  document: DocumentData;
  /** Returns undefined once the user has switched to another workspace or team. */
  findList: () => DocType | undefined;
}

let queued: QueuedUpload[] = [];

/** Adds uploaded documents to the list in groups, so that it doesn't jump with every file. Newest first. */
export const uploadGroups = {
  add(document: DocumentData, findList: QueuedUpload['findList']) {
    if (queued.length >= GROUP_SIZE) {
      uploadGroups.flush();
    }
    queued = [{ document, findList }, ...queued.filter((entry) => entry.document._id !== document._id)];
  },

  flush() {
    const entries = queued.map(({ document, findList }) => ({ document, docType: findList() }));
    queued = [];
    for (const docType of new Set(entries.map((entry) => entry.docType))) {
      const docs = entries
        .filter((entry) => entry.docType === docType)
        .map(({ document }) => withUploadedThumbnail(document));
      if (docType) dispatch(addDocsListAfterUpload({ docs, docType }));
    }
  },

  /** Call this before updating documents, because only those in a list can be updated. */
  flushBefore(ids: string[]) {
    if (queued.some(({ document }) => ids.includes(document._id))) uploadGroups.flush();
  },

  discard() {
    queued = [];
  },
};
