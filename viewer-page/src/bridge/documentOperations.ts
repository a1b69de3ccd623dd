/*
 * Answers the app's questions about the open document and passes on its requests to save it or
 * change its toolbars. Page data, view state and tool state are read from their owners at each
 * call, and answers fall back to zeros or undefined while there is nothing to report. Saving goes
 * through `saveFile`, which supplies the bytes that are then wrapped as a PDF.
 */
import type { SyncStatus } from '@/viewer-bridge/document-view/messages';
import type { Toolbars } from '../chrome/Toolbars';
import type { OpenDocument } from '../document/OpenDocument';
import type { EngineClient } from '../engine/EngineClient';
import type { Signal } from '../Signal';
import type { ToolBox } from '../tools/ToolBox';
import { rotatedSize } from '../view/layout';
import type { Viewport } from '../view/Viewport';
import type { AppBridge, Operations } from './AppBridge';
import { pdfFile } from './pdfFile';

interface Parts {
  bridge: AppBridge;
  engine: EngineClient;
  document: OpenDocument;
  toolbars: Toolbars;
  tools: ToolBox;
  viewport: Viewport;
  syncStatus: Signal<SyncStatus>;
  root: HTMLElement;
  saveFile<T>(use: (bytes: ArrayBuffer) => T): Promise<T>;
}

export function documentOperations(parts: Parts): Operations {
  const { bridge, engine, document, toolbars, tools, viewport, syncStatus, root, saveFile } = parts;
  return {
    getPageCount: () => (document.state.value === 'open' ? document.pages.value.length : 0),
    // A failed field count becomes 0, so it doesn't fail the whole answer. Without an opened file,
    // `isLinearized` is false.
    async getDataAnalytics() {
      const [first] = document.pages.value;
      // Only the first page is measured. A document without pages reports 0 by 0.
      const size = first ? rotatedSize(first) : { width: 0, height: 0 };
      return {
        fieldCount: await engine.countFields().catch(() => 0),
        isLinearized: document.openedFile?.isLinearized ?? false,
        heightFirstPage: size.height,
        widthFirstPage: size.width,
      };
    },
    getViewState: () =>
      document.state.value === 'open'
        ? {
            ...viewport.viewState,
            pageRevision: bridge.pageRevision,
            toolbar: toolbars.current.value.id,
            tool: tools.current.value,
          }
        : undefined,
    // The callback only wraps the bytes, and the promise resolves to the wrapped file.
    saveDocument: () => saveFile((bytes) => pdfFile(bytes)),
    setCurrentToolbar: (id) => toolbars.choose(id),
    setAnnotationToolbars: (list) => toolbars.setToolbars(list),
    setSyncDocumentStatus(status) {
      syncStatus.value = status;
    },
    getTopToolbarBottomY: () => root.querySelector('.bars-top')?.getBoundingClientRect().bottom ?? 0,
    getMoreButtonFrame() {
      // The fallback object lets the four defaults apply when the button isn't in the page.
      const { x = 0, y = 0, width = 0, height = 0 } = root.querySelector('#more-button')?.getBoundingClientRect() ?? {};
      return { x, y, width, height };
    },
  };
}
