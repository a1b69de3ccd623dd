/*
 * Connects the app's requests about the open file to the objects that do the work: page tools,
 * bookmarks, redaction and permissions. Saving gets the bytes from `saveFile` and wraps them as a
 * PDF. The handlers keep no state of their own.
 */
import type { Bookmarks } from '../bookmarks/Bookmarks';
import type { OpenDocument } from '../document/OpenDocument';
import type { EngineClient } from '../engine/EngineClient';
import type { Permissions } from '../Permissions';
import type { PageTools } from '../pages/PageTools';
import type { Redaction } from '../redaction/Redaction';
import { rotatedSize } from '../view/layout';
import type { Operations } from './AppBridge';
import { pdfFile } from './pdfFile';

interface Parts {
  engine: EngineClient;
  document: OpenDocument;
  permissions: Permissions;
  pageTools: PageTools;
  bookmarks: Bookmarks;
  redaction: Redaction;
  endOpenEdits(): void;
  saveFile<T>(use: (bytes: ArrayBuffer) => T): Promise<T>;
}

/** Operations on the open file: its pages, bookmarks and redaction. */
export function fileOperations(parts: Parts): Operations {
  const { engine, document, permissions, pageTools, bookmarks, redaction, endOpenEdits, saveFile } = parts;
  return {
    // The count is 0 in every state but `open`, even if pages are already listed.
    getPageCount: () => (document.state.value === 'open' ? document.pages.value.length : 0),
    async getDataAnalytics() {
      const [first] = document.pages.value;
      // `rotatedSize` supplies the size to report, and 0 by 0 stands for a document without pages.
      const size = first ? rotatedSize(first) : { width: 0, height: 0 };
      return {
        fieldCount: await engine.countFields().catch(() => 0),
        isLinearized: document.openedFile?.isLinearized ?? false,
        heightFirstPage: size.height,
        widthFirstPage: size.width,
      };
    },
    saveDocument: () => saveFile((bytes) => pdfFile(bytes)),
    setIsLocalFileTavixStorage(isStored) {
      // This can only turn the flag on: after true, a later false changes nothing. The calls
      // false, true, false leave it true.
      permissions.isStored ||= isStored;
    },
    importManipulationSteps: (changes) => pageTools.replay(changes),
    onFinishSyncFileS3: (isStored) => pageTools.onStored(isStored),
    addBookmark: (entry) => bookmarks.show(entry),
    discardAddBookmark: (page) => bookmarks.discard(page),
    applyRedaction() {
      // Edits still open are ended before the redaction is applied.
      endOpenEdits();
      return redaction.apply();
    },
    discardChangesRedaction: () => redaction.discard(),
    onKeepEditingRedaction: () => redaction.keepEditing(),
  };
}
