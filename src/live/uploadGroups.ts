import { dispatch } from '@/services/storeAccess';
import type { DocType } from '@/state/document/documentEnums';
import { addDocsListAfterUpload } from '@/state/document/documentSlice';
import type { DocumentData } from '@/state/records';

const GROUP_SIZE = 5;

let waiting: { document: DocumentData; docType: DocType }[] = [];

/**
 * While this device uploads, what it adds to the list on screen comes in groups, so that the list doesn't jump at every
 * file. The newest stands first.
 */
export const uploadGroups = {
  add(document: DocumentData, docType: DocType) {
    if (waiting.length >= GROUP_SIZE) {
      uploadGroups.flush();
    }
    waiting = [{ document, docType }, ...waiting.filter((entry) => entry.document._id !== document._id)];
  },

  flush() {
    const entries = waiting;
    waiting = [];
    for (const docType of new Set(entries.map((entry) => entry.docType))) {
      const docs = entries.filter((entry) => entry.docType === docType).map(({ document }) => document);
      dispatch(addDocsListAfterUpload({ docs, docType }));
    }
  },

  drop() {
    waiting = [];
  },
};
