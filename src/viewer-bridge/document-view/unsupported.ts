/*
 * Stands in for viewer calls and events that the page's message types don't cover. Calls go
 * through `createUnsupportedOperations`, which logs a development warning and still hands each one
 * to `callPage`, so the result or failure comes from there. Events are only listed with their
 * fields: `viewerEvents.ts` merges that table into its own, and `warnAboutCallbacks` checks an
 * object's keys against it. The types keep both lists apart from `OperationName` and `EventName`,
 * so a name that becomes supported must leave its list before the code compiles.
 */
import type { EventName, OperationName } from './messages';

/**
 * The part of the interface that the viewer page doesn't support. Calls have no effect and resolve to undefined or a
 * default, and the callbacks of these events are never called. When the page learns one of them, move it to
 * `documentViewOperations` or `viewerEvents`.
 */

function warn(name: string) {
  if (__DEV__) console.warn(`The viewer page doesn't support ${name}.`);
}

/** Doesn't compile if the page supports one of the operations. */
const listUnsupported = <Name extends string>(...names: (Name extends OperationName ? never : Name)[]) =>
  names as Name[];

/**
 * Each name serves both as the method name and as the operation passed to `callPage`, so renaming
 * one changes both. Operations that need defaults, conversion or another name are written out in
 * `createUnsupportedOperations` instead, where this compile check doesn't cover them.
 */
const operationNames = listUnsupported(
  'getDocumentPath',
  'shareCopy',
  'closeAllTabs',
  'openTabSwitcher',
  'setToolMode',
  'commitTool',
  'setAnnotationToolbarItemEnabled',
  'showCrop',
  'showViewSettings',
  'showRotateDialog',
  'showAddPagesView',
  'isReflowMode',
  'toggleReflow',
  'flattenAnnotations',
  'setPropertiesForAnnotation',
  'getPropertiesForAnnotation',
  'setDrawAnnotations',
  'getAnnotationListAt',
  'undo',
  'redo',
  'canUndo',
  'canRedo',
  'setStampImageDataByLocalPath',
  'getSavedSignatures',
  'getSavedSignatureFolder',
  'getSavedSignatureJpgFolder',
  'getSavedSignaturePng',
  'removeSignature',
  'removeAllSignature',
  'getField',
  'setFlagForFields',
  'setValuesForFields',
  'setFormFieldHighlightColor',
  'setCurrentPage',
  'getVisiblePages',
  'gotoPreviousPage',
  'gotoNextPage',
  'gotoFirstPage',
  'gotoLastPage',
  'showGoToPageView',
  'getPageCropBox',
  'getPageRotation',
  'rotateClockwise',
  'rotateCounterClockwise',
  'getZoom',
  'setZoomLimits',
  'zoomWithCenter',
  'zoomToRect',
  'smartZoom',
  'getScrollPos',
  'getCanvasSize',
  'convertScreenPointsToPagePoints',
  'convertPagePointsToScreenPoints',
  'getPageNumberFromScreenPoint',
  'setProgressiveRendering',
  'setImageSmoothing',
  'setOverprint',
  'setColorPostProcessMode',
  'setColorPostProcessColors',
  'setPageBorderVisibility',
  'setPageTransparencyGrid',
  'setDefaultPageColor',
  'setBackgroundColor',
  'startSearchMode',
  'exitSearchMode',
  'findText',
  'cancelFindText',
  'openSearch',
  'getSelection',
  'hasSelection',
  'clearSelection',
  'getSelectionPageRange',
  'hasSelectionOnPage',
  'selectInRect',
  'isThereTextInRect',
  'selectAll',
  'openBookmarkList',
  'importBookmarkJson',
  'openAnnotationList',
  'openThumbnailsView',
  'openOutlineList',
  'openLayersList',
  'openNavigationLists',
  'removeOldAnnotationRedaction',
  'importAnnotations',
);

type Operation = (...given: unknown[]) => Promise<unknown>;

export function createUnsupportedOperations(callPage: (operation: string, ...given: unknown[]) => Promise<unknown>) {
  // Warns first and then forwards anyway, so a caller gets whatever `callPage` resolves to, and
  // also its rejection unless a wrapper below swallows it.
  const call = (operation: string, ...given: unknown[]) => {
    warn(operation);
    return callPage(operation, ...given);
  };
  // `Object.fromEntries` loses the literal key names. The cast restores them, so that callers and
  // the two `forwarded.` references below are checked against the list.
  const forwarded = Object.fromEntries(
    operationNames.map((name) => [name, (...given: unknown[]) => call(name, ...given)]),
  ) as Record<(typeof operationNames)[number], Operation>;
  return {
    ...forwarded,
    // The public name differs from the one that is sent, so the warning mentions
    // `getAnnotationAt`.
    getAnnotationAtPoint: (...given: unknown[]) => call('getAnnotationAt', ...given),
    // Turns a missing answer into false, so callers get a real boolean.
    isAnnotationIdSelectable: async (id: string) => Boolean(await call('isAnnotationIdSelectable', id)),
    setPropertyForAnnotation: forwarded.setPropertiesForAnnotation,
    // Doesn't await the call: the promise resolves to undefined at once, before the page has
    // answered, and tells nothing about success.
    setVisibilityForAnnotation: async (...given: unknown[]) =>
      ignoreFailure(call('setVisibilityForAnnotation', ...given)),
    // Without a page number, -1 is sent, so the argument is never undefined.
    getAllFields: (pageNumber = -1) => call('getAllFields', pageNumber),
    setValueForFields: forwarded.setValuesForFields,
    setHighlightFields: async (isHighlighted: boolean) => ignoreFailure(call('setHighlightFields', isHighlighted)),
    exportAsImage: (pageNumber: number, dpi: number, format: string, isTransparent = false) =>
      call('exportAsImage', pageNumber, dpi, format, isTransparent),
    // `??` replaces only null and undefined by 0. An answer of '12' becomes the number 12.
    getNavigationBarBottomY: async () => Number((await call('getNavigationBarBottomY')) ?? 0),
  };
}

/** For operations that callers of this interface don't wait for. */
function ignoreFailure(running: Promise<unknown>) {
  // The empty handler keeps a rejection from being reported as unhandled, since nobody else holds
  // this promise.
  running.catch(() => {});
}

/** With the fields that their callbacks would get. */
export const unsupportedEvents = {
  onPageChanged: ['previousPageNumber', 'pageNumber'],
  onScrollChanged: ['horizontal', 'vertical'],
  onZoomChanged: ['zoom'],
  onZoomFinished: ['zoom'],
  onLayoutChanged: null,
  onAnnotationChanged: ['action', 'annotations'],
  onAnnotationFlattened: ['annotations'],
  onAnnotationsSelected: ['annotations'],
  onSavedSignaturesChanged: null,
  onLongPressMenuPress: ['longPressMenu', 'longPressText'],
  onBehaviorActivated: ['action', 'data'],
  onBookmarkChanged: ['bookmarkJson'],
  onTextSearchStart: null,
  onTextSearchResult: ['found', 'textSelection'],
  onUndoRedoStateChanged: null,
  onPageMoved: ['previousPageNumber', 'pageNumber'],
  onPagesAdded: ['pageNumbers'],
  onPagesRemoved: ['pageNumbers'],
  onPagesRotated: ['pageNumbers'],
  onTabChanged: ['currentTab'],
  onToolbarButtonPress: ['id'],
  updateImageSignUrls: ['remoteId', 'url'],
} as const satisfies { [Name in EventName]?: never } & Record<string, readonly string[] | null>;

export function warnAboutCallbacks(props: object) {
  // Looks at keys only, so a callback that is passed as undefined is warned about too.
  for (const name of Object.keys(props)) if (name in unsupportedEvents) warn(name);
}
