/*
 * Links the finished parts of the viewer by watching signals and by filling in callbacks such as
 * `onApplied` and `onRestart`. Opening a file first increments `generation`, which drops the state
 * of the previous file, and later sets the state to 'open', which gives the viewport its pages.
 * Page changes and redactions discard what was read from the file before. After an engine restart,
 * the file is opened again and references to its pages move to the new page keys.
 */
import { isImageOnly } from './annotations/annotationKinds';
import { redactToolbarId } from './chrome/Toolbars';
import type { Viewer } from './createViewer';
import { drawWithLessMemory } from './view/PageView';

/** Connects the parts of the viewer that react to each other's events. */
export function connectEvents(viewer: Viewer) {
  // Phones can end an app in the background at any moment.
  window.document.addEventListener('visibilitychange', () => {
    if (window.document.visibilityState === 'hidden') viewer.endOpenEdits();
  });
  connectDocument(viewer);
  connectPages(viewer);
  connectAnnotations(viewer);
  connectTools(viewer);
  connectEngine(viewer);
}

function connectDocument(viewer: Viewer) {
  const { document, store, history, importer, firstImport, engineAnnotations, stampImages, pageTools } = viewer;
  const { viewport, texts, forms, reader, annotationSelection, textSelection, redaction } = viewer;
  document.generation.watch(() => {
    // Must come before `store.clear()` below: the importer works on that store, and the old file's
    // changes would be gone by then.
    importer.saveLocalChanges();
    annotationSelection.select(undefined);
    textSelection.clear();
    redaction.clear();
    viewport.clear();
    texts.clear();
    forms.forget();
    forms.forgetValues();
    reader.forgetLinks();
    pageTools.forget();
    history.clear();
    engineAnnotations.withoutEngine(() => store.clear());
    stampImages.clear();
  });
  document.beforeFirstPage(({ manipulationSteps }) => pageTools.complete(manipulationSteps));
  let isFirstFile = true;
  document.state.watch((state) => {
    if (state !== 'open') return;
    viewport.setPages(document.pages.value);
    if (isFirstFile) restoreViewState(viewer);
    isFirstFile = false;
    // A failed load is swallowed, so that local changes are restored even then. Nothing waits for
    // this chain, and `fileOpened` runs before it ends.
    void engineAnnotations
      .load()
      .catch(() => undefined)
      .then(() => importer.restoreLocalChanges());
    firstImport.fileOpened();
  });
}

function restoreViewState({ bridge, toolbars, tools, viewport, redaction }: Viewer) {
  const { initialViewState } = bridge.properties.value;
  if (!initialViewState) return;
  viewport.showViewState(initialViewState);
  // The toolbar comes before the tool. The watcher in `connectTools` drops a tool that the current
  // toolbar doesn't list, so a tool restored first could be lost in the switch.
  toolbars.choose(initialViewState.toolbar);
  tools.restore(initialViewState);
  // The user may have lost the permission to redact.
  if (toolbars.current.value.id === redactToolbarId) redaction.restore(initialViewState.redactionAreas ?? []);
}

function connectPages(viewer: Viewer) {
  const { document, viewport, layers, texts, forms, reader, accessiblePages, textSelection, search } = viewer;
  const { textEditing, redaction, pageTools, panels } = viewer;
  redaction.onApplied = () => {
    texts.clear();
    forms.forget();
    reader.forgetLinks();
    accessiblePages.refresh();
    layers.redrawAll();
  };
  pageTools.onChange = () => {
    forms.forget();
    reader.forgetLinks();
    textSelection.clear();
    accessiblePages.refresh();
    // Looks pages up by key, because indexes shift. If the page with key 7 moves from index 4 to
    // 2, it is still found; if it was deleted, the result is undefined.
    const pageNow = (pageKey: number) => document.pages.value.find(({ key }) => key === pageKey);
    redaction.updatePages(pageNow);
    search.updatePages(pageNow);
    textEditing.whilePagesChange(() => viewport.setPages(document.pages.value));
  };
  let lastPanel = panels.current.value;
  panels.current.watch((panel) => {
    // The watcher receives just the new panel, so `lastPanel` tells which one was left. If a page
    // change is still running at that moment, nothing is stored here; the watcher below does it
    // when `isBusy` becomes false.
    if (lastPanel === 'pages' && !pageTools.isBusy.value) void pageTools.store();
    lastPanel = panel;
  });
  // The user may have closed the panel while a page change was pending. Save now.
  pageTools.isBusy.watch((isBusy) => {
    if (!isBusy && panels.current.value !== 'pages') void pageTools.store();
  });
}

function connectAnnotations({
  bridge,
  viewport,
  editor,
  annotationSelection,
  toasts,
  stampPlacer,
  forms,
  textEditing,
  openNote,
}: Viewer) {
  editor.onFirstChange = (annotation) => void stampPlacer.shareForeignStamp(annotation);
  editor.restartUpload = (stamp, pageKey) => stampPlacer.placeAgain(stamp, pageKey);
  editor.onPageGone = () => toasts.show('This page has been deleted');
  editor.undoFields = (changes, isRedo) => forms.replay(changes, isRedo);
  let isCovered = false;
  bridge.properties.watch(({ isCoveredBelow = false }) => {
    if (isCoveredBelow === isCovered) return;
    isCovered = isCoveredBelow;
    viewport.element.classList.toggle('is-covered-below', isCovered);
    const { annotation } = annotationSelection;
    if (isCovered && annotation) annotationSelection.reveal(annotation);
  });
  annotationSelection.onSecondTap = () => {
    const { annotation } = annotationSelection;
    if (annotation?.element.name === 'text') openNote(annotation.name);
    // Also ends the handler if nothing is selected, or if a note has just been opened above.
    if (annotation?.element.name !== 'freetext' || isImageOnly(annotation.element) || !editor.canChange(annotation))
      return;
    annotationSelection.select(undefined);
    textEditing.beginChange(annotation.name);
  };
}

function connectTools(viewer: Viewer) {
  const { bridge, toolbars, tools, annotationSelection, textSelection, signatures, redaction, viewport } = viewer;
  toolbars.confirmLeave = (leave) => redaction.confirmLeave(leave);
  toolbars.current.watch(({ items }) => {
    if (tools.current.value && !items.includes(tools.current.value)) tools.choose(undefined);
  });
  tools.current.watch((tool) => {
    annotationSelection.select(undefined);
    textSelection.clear();
    if (tool === 'AnnotationCreateSignature') signatures.open();
    else signatures.forget();
  });
  /** While a tool is active, one finger draws and two fingers scroll. */
  const updateToolClass = () =>
    viewport.element.classList.toggle('has-tool', tools.current.value !== undefined && bridge.drawsWithFinger.value);
  tools.current.watch(updateToolClass);
  bridge.drawsWithFinger.watch(updateToolClass);
}

/**
 * Counts failures in a row, since a successful restore or a new file resets the count. After three
 * failed restores, the fourth restart throws without opening the file again.
 */
const maxRestoreAttempts = 3;

function connectEngine(viewer: Viewer) {
  const { engine, bridge, document, toasts, store, engineAnnotations, forms, viewport, layers } = viewer;
  const { redaction, search } = viewer;
  // May await only engine calls listed in `restoringMethods` of `EngineClient`. Any other call
  // waits until this function has finished, so awaiting one here would never end.
  const restore = async () => {
    const before = document.pages.value;
    const after = await document.reopen();
    // Reopened pages are matched by position, so both lists need the same order. With the keys 1,
    // 2, 3 before and 4, 5, 6 after, 2 becomes 5. A page without a counterpart keeps its old key
    // here, while `pageNow` returns undefined for it.
    store.rekey(new Map(before.map(({ key }, index) => [key, after[index]?.key ?? key])));
    document.pages.value = after;
    const pageNow = (pageKey: number) => after[before.findIndex(({ key }) => key === pageKey)];
    redaction.updatePages(pageNow);
    search.updatePages(pageNow);
    await engineAnnotations.restore();
    await forms.restore();
    viewport.setPages(after);
    layers.redrawAll();
  };
  let failures = 0;
  document.generation.watch(() => (failures = 0));
  engine.onRestart = async () => {
    bridge.emit('onLogCrashEvents', { eventName: 'viewer', eventInfo: 'engine restarted' });
    bridge.emit('onTrackingEvents', { eventName: 'modalConfirmation', eventInfo: 'onTrackMemLow' });
    toasts.show('This document needs a lot of memory. Its pages may look less sharp.');
    drawWithLessMemory();
    // Without an open file there is nothing to restore. Returning normally lets the waiting engine
    // calls go ahead.
    if (document.state.value !== 'open') return;
    // Stop after a few attempts: the file itself may crash PDFium every time.
    if (failures >= maxRestoreAttempts) throw new Error('The document breaks the engine');
    try {
      await restore();
      failures = 0;
    } catch (error) {
      failures++;
      toasts.show('The document could not be loaded again. Please leave it and open it anew.');
      // Thrown again so that `EngineClient` rejects the calls that wait for the restored file, and
      // still knows at the next start that it must restore.
      throw error;
    }
  };
}
