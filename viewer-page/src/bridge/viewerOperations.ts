/*
 * Handles the app's requests that affect the viewer as a whole, such as going back, redaction, the
 * current user and a coming reload. Each handler calls the object that owns the state, and some of
 * them call several in a fixed order. Open edits are ended first wherever a redaction is applied
 * or the document is about to reload.
 */
import type { Bookmarks } from '../bookmarks/Bookmarks';
import type { Panels } from '../chrome/Panels';
import { redactToolbarId, type Toolbars } from '../chrome/Toolbars';
import type { Permissions } from '../Permissions';
import type { PageTools } from '../pages/PageTools';
import { isPicking } from '../pickFile';
import type { Redaction } from '../redaction/Redaction';
import type { AnnotationSelection } from '../selection/AnnotationSelection';
import type { TextSelection } from '../selection/TextSelection';
import type { ToolBox } from '../tools/ToolBox';
import type { AppBridge, Operations } from './AppBridge';

interface Parts {
  bridge: AppBridge;
  permissions: Permissions;
  toolbars: Toolbars;
  tools: ToolBox;
  panels: Panels;
  annotationSelection: AnnotationSelection;
  textSelection: TextSelection;
  redaction: Redaction;
  pageTools: PageTools;
  bookmarks: Bookmarks;
  endOpenEdits(): void;
  onBack(): void;
}

export function viewerOperations(parts: Parts): Operations {
  const {
    bridge,
    permissions,
    toolbars,
    tools,
    panels,
    annotationSelection,
    textSelection,
    redaction,
    pageTools,
    bookmarks,
  } = parts;
  return {
    handleBackButton: () => parts.onBack(),
    applyRedaction() {
      parts.endOpenEdits();
      return redaction.apply();
    },
    discardChangesRedaction: () => redaction.discard(),
    onKeepEditingRedaction: () => redaction.keepEditing(),
    setIsRedactionMode(isRedacting) {
      // Only true has an effect here. False leaves the current toolbar as it is.
      if (isRedacting) toolbars.choose(redactToolbarId);
    },
    setIsLocalFileTavixStorage(isStored) {
      // Once true, the flag stays true whatever later calls pass.
      permissions.isStored ||= isStored;
    },
    setCurrentUser(currentUser) {
      // The spread keeps the other properties, and only `currentUser` is replaced.
      bridge.properties.value = { ...bridge.properties.value, currentUser };
    },
    onShowReloadDocumentNotice() {
      // Clears what belongs to the old document: edits end first, then unsaved page changes, both
      // selections, the panel and the open style controls.
      parts.endOpenEdits();
      pageTools.leaveUnsaved();
      annotationSelection.select(undefined);
      textSelection.clear();
      panels.close();
      tools.isStyleOpen.value = false;
    },
    checkRNCallApiReloadDocumentSilent: isPicking,
    importManipulationSteps: (changes) => pageTools.replay(changes),
    onFinishSyncFileS3: (isStored) => pageTools.onStored(isStored),
    addBookmark: (entry) => bookmarks.show(entry),
    discardAddBookmark: (page) => bookmarks.discard(page),
  };
}
