/*
 * Builds the handlers through which the app reads and changes what surrounds the pages. Each one
 * is a thin step onto the objects in `parts`, which hold all the state, so nothing is cached here
 * and reads are put together at call time. The sync status and the current user are written to
 * values that other parts of the page watch.
 */
import type { SyncStatus } from '@/viewer-bridge/document-view/messages';
import type { Panels } from '../chrome/Panels';
import { redactToolbarId, type Toolbars } from '../chrome/Toolbars';
import type { OpenDocument } from '../document/OpenDocument';
import type { PageTools } from '../pages/PageTools';
import { isPicking } from '../pickFile';
import type { Redaction } from '../redaction/Redaction';
import type { Signal } from '../Signal';
import type { AnnotationSelection } from '../selection/AnnotationSelection';
import type { TextSelection } from '../selection/TextSelection';
import type { ToolBox } from '../tools/ToolBox';
import type { Viewport } from '../view/Viewport';
import type { AppBridge, Operations } from './AppBridge';

interface Parts {
  bridge: AppBridge;
  document: OpenDocument;
  toolbars: Toolbars;
  tools: ToolBox;
  panels: Panels;
  viewport: Viewport;
  annotationSelection: AnnotationSelection;
  textSelection: TextSelection;
  pageTools: PageTools;
  redaction: Redaction;
  syncStatus: Signal<SyncStatus>;
  root: HTMLElement;
  endOpenEdits(): void;
  onBack(): void;
}

/** Operations on what surrounds the pages: toolbars, panels and menus. */
export function chromeOperations(parts: Parts): Operations {
  const { bridge, document, toolbars, tools, panels, viewport, syncStatus, root } = parts;
  return {
    // Gives undefined unless the document state is `open`. The keys after the spread win over
    // equal keys in `viewState`.
    getViewState: () =>
      document.state.value === 'open'
        ? {
            ...viewport.viewState,
            pageRevision: bridge.pageRevision,
            toolbar: toolbars.current.value.id,
            tool: tools.current.value,
            styles: tools.styles.value,
            redactionAreas: parts.redaction.markedAreas,
          }
        : undefined,
    handleBackButton: () => parts.onBack(),
    setCurrentToolbar: (id) => toolbars.choose(id),
    setAnnotationToolbars: (list) => toolbars.setToolbars(list),
    setIsRedactionMode(isRedacting) {
      if (isRedacting) toolbars.choose(redactToolbarId);
    },
    setSyncDocumentStatus(status) {
      syncStatus.value = status;
    },
    setCurrentUser(currentUser) {
      // Replaces the whole object, so the other properties are kept and the old object stays
      // unchanged.
      bridge.properties.value = { ...bridge.properties.value, currentUser };
    },
    onShowReloadDocumentNotice() {
      // Open edits end first, before unsaved page changes are left and the selections are cleared.
      parts.endOpenEdits();
      parts.pageTools.leaveUnsaved();
      parts.annotationSelection.select(undefined);
      parts.textSelection.clear();
      panels.close();
      tools.isStyleOpen.value = false;
    },
    checkRNCallApiReloadDocumentSilent: isPicking,
    // Measured on each call, in CSS pixels from the top of the browser viewport. Without the bar
    // the answer is 0.
    getTopToolbarBottomY: () => root.querySelector('.bars-top')?.getBoundingClientRect().bottom ?? 0,
    getMoreButtonFrame() {
      // Without the button the defaults apply, which gives a frame of zeros.
      const { x = 0, y = 0, width = 0, height = 0 } = root.querySelector('#more-button')?.getBoundingClientRect() ?? {};
      return { x, y, width, height };
    },
  };
}
