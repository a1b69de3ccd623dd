import { isIOS } from '@/platform/platformInfo';
import type { AnnotationReference, Frame, ViewerOperations } from './messages';

/** Operations that are forwarded to the page unchanged. */
const forwardedNames = {
  document: [
    'getDocumentPath',
    'getPageCount',
    'saveDocument',
    'shareCopy',
    'getDataAnalytics',
    'getViewState',
    'handleBackButton',
    'closeAllTabs',
    'openTabSwitcher',
  ],
  tools: [
    'setToolMode',
    'commitTool',
    'setCurrentToolbar',
    'setAnnotationToolbars',
    'setAnnotationToolbarItemEnabled',
    'showCrop',
    'showViewSettings',
    'showRotateDialog',
    'showAddPagesView',
    'isReflowMode',
    'toggleReflow',
  ],
  annotations: [
    'exportAnnotations',
    'flattenAnnotations',
    'deleteAnnotations',
    'resetAnnotations',
    'selectAnnotation',
    'setFlagsForAnnotations',
    'setPropertiesForAnnotation',
    'getPropertiesForAnnotation',
    'setDrawAnnotations',
    'getAnnotationListAt',
    'getCustomDataForAnnotation',
    'setAnnotationCustomData',
    'deleteAnnotationCustomData',
    'setAnnotationSelectable',
    'importAnnotationCommandWithObjectJsonAndInitUndoRedoProperties',
  ],
  undo: ['undo', 'redo', 'canUndo', 'canRedo', 'saveUndoRedoValue'],
  stamps: [
    'setStampImageData',
    'setStampImageDataByLocalPath',
    'setStampImageAsLoading',
    'setStampImageDataCustom',
    'getImageSignedUrls',
  ],
  signatures: [
    'getSavedSignatures',
    'getSavedSignatureFolder',
    'getSavedSignatureJpgFolder',
    'getSavedSignaturePng',
    'saveSignature',
    'removeSignature',
    'removeAllSignature',
    'setIsAlreadyGotListUserSignatures',
  ],
  forms: ['getField', 'setFlagForFields', 'setValuesForFields', 'setFormFieldHighlightColor'],
  pages: [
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
    'importManipulationSteps',
  ],
  view: [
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
  ],
  rendering: [
    'setProgressiveRendering',
    'setImageSmoothing',
    'setOverprint',
    'setColorPostProcessMode',
    'setColorPostProcessColors',
    'setPageBorderVisibility',
    'setPageTransparencyGrid',
    'setDefaultPageColor',
    'setBackgroundColor',
  ],
  text: [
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
  ],
  lists: [
    'openBookmarkList',
    'importBookmarkJson',
    'openAnnotationList',
    'openThumbnailsView',
    'openOutlineList',
    'openLayersList',
    'openNavigationLists',
    'addBookmark',
    'discardAddBookmark',
  ],
  redaction: [
    'applyRedaction',
    'onKeepEditingRedaction',
    'removeOldAnnotationRedaction',
    'discardChangesRedaction',
    'setIsRedactionMode',
    'setIsRedactionProgressAgain',
  ],
  service: [
    'setCurrentUser',
    'setSyncDocumentStatus',
    'onFinishSyncFileS3',
    'setIsOpenAnotherAppFromTavixApp',
    'setIsLocalFileTavixStorage',
    'checkRNCallApiReloadDocumentSilent',
    'onShowReloadDocumentNotice',
  ],
} as const;

type ForwardedName = (typeof forwardedNames)[keyof typeof forwardedNames][number];

/** Without a mounted viewer, operations resolve to undefined. */
type Forwarded = {
  [Name in ForwardedName]: Name extends keyof ViewerOperations<string>
    ? (
        ...given: Parameters<ViewerOperations<string>[Name]>
      ) => Promise<ReturnType<ViewerOperations<string>[Name]> | undefined>
    : (...given: unknown[]) => Promise<unknown>;
};

export interface MountedViewer {
  call(operation: string, ...given: unknown[]): Promise<unknown>;
  /** Returns the position of the page in the window. */
  measure(): Promise<{ x: number; y: number }>;
}

/** Called before and after imports, only on iOS. */
export interface ImportCallbacks {
  transformXfdfCommandsBeforeImport?(commands: string[], isInitialLoad?: boolean): Promise<string[]>;
  onDidImportAnnotations?(): void;
}

export const NO_FRAME: Frame = { x: 0, y: 0, width: 0, height: 0 };

export function createDocumentViewOperations(
  getViewer: () => MountedViewer | undefined,
  getCallbacks: () => ImportCallbacks,
) {
  type Given = unknown[];
  const call = <Result = void>(operation: string, ...given: Given) =>
    (getViewer()?.call(operation, ...given) ?? Promise.resolve(undefined)) as Promise<Result | undefined>;
  const callOnIOS = (operation: string, ...given: Given) =>
    isIOS ? call(operation, ...given) : Promise.resolve(undefined);

  const forwarded = Object.fromEntries(
    Object.values(forwardedNames)
      .flat()
      .map((name) => [name, (...given: Given) => call(name, ...given)]),
  ) as unknown as Forwarded;

  /** If the transformation fails, returns the commands unchanged. */
  async function transform(commands: string[], ...isInitialLoad: boolean[]) {
    const change = isIOS ? getCallbacks().transformXfdfCommandsBeforeImport : undefined;
    try {
      return change ? await change(commands, ...isInitialLoad) : commands;
    } catch {
      return commands;
    }
  }

  const notifyImported = () => {
    if (isIOS) getCallbacks().onDidImportAnnotations?.();
  };

  return {
    ...forwarded,

    async importAnnotationCommand(commands: string[], isInitialLoad = false, third = true, fourth = false) {
      if (!getViewer()) return undefined;
      const transformed = await transform(commands, isInitialLoad);
      const onlyOnIOS = isIOS ? [third, fourth] : [];
      const result = await call('importAnnotationCommand', transformed, isInitialLoad, ...onlyOnIOS);
      notifyImported();
      return result;
    },

    async importSingleUndoableAnnotationCommand(command?: string) {
      if (!isIOS || !getViewer() || !command) return undefined;
      const [transformed] = await transform([command], false);
      if (!transformed) return undefined;
      const result = await call('importSingleUndoableAnnotationCommand', transformed);
      notifyImported();
      return result;
    },

    async importAnnotations(xfdf: string, isReplacing = false) {
      if (!getViewer()) return undefined;
      const [transformed] = await transform([xfdf]);
      const result = call('importAnnotations', transformed || xfdf, isReplacing);
      notifyImported();
      return result;
    },

    deleteAnnotationsWithOptions: (annotations: AnnotationReference[], isExported = true) =>
      callOnIOS('deleteAnnotationsWithOptions', annotations, isExported),
    beginGroupingUndo: () => callOnIOS('beginGroupingUndo'),
    endGroupingUndo: () => callOnIOS('endGroupingUndo'),
    setIsEditable: (isEditable: boolean) => callOnIOS('setIsEditable', isEditable),
    selectSignatureTool: () => callOnIOS('selectSignatureTool'),
    isFinishImportXfdfFirstTime: async () => (isIOS ? undefined : call<boolean>('isFinishImportXfdfFirstTime')),

    getAnnotationAtPoint: (...given: Given) => call<unknown>('getAnnotationAt', ...given),
    getAnnotationsOnPage: (pageNumber: number) =>
      call<ReturnType<ViewerOperations['getAnnotationListOnPage']>>('getAnnotationListOnPage', pageNumber),
    isAnnotationIdSelectable: async (id: string) => (await call<boolean>('isAnnotationIdSelectable', id)) ?? false,
    setFlagForAnnotations: forwarded.setFlagsForAnnotations,
    setPropertyForAnnotation: forwarded.setPropertiesForAnnotation,
    setVisibilityForAnnotation: async (...given: Given) => ignoreFailure(call('setVisibilityForAnnotation', ...given)),

    saveSignatureAndroid: (urls: Record<string, string>) => call('saveSignature', urls),
    saveSignatureIOS: (urls: string[]) => call('saveSignature', urls),
    setStampImageAsLoadingConvenient: (id: string, pageNumber: number) =>
      forwarded.setStampImageAsLoading(id, pageNumber, 'loading-placeholder', '#F2F2F7'),

    getAllFields: (pageNumber = -1) => call<unknown>('getAllFields', pageNumber),
    setValueForFields: forwarded.setValuesForFields,
    setHighlightFields: async (isHighlighted: boolean) => ignoreFailure(call('setHighlightFields', isHighlighted)),
    exportAsImage: (pageNumber: number, dpi: number, format: string, isTransparent = false) =>
      call<unknown>('exportAsImage', pageNumber, dpi, format, isTransparent),

    getNavigationBarBottomY: async () => (await call<number>('getNavigationBarBottomY')) ?? 0,
    /** Relative to the window, like the frame below. */
    async getTopToolbarBottomY() {
      const [bottom, position] = await Promise.all([call<number>('getTopToolbarBottomY'), getViewer()?.measure()]);
      return bottom === undefined || !position ? 0 : bottom + position.y;
    },
    async getMoreButtonFrame(): Promise<Frame> {
      const [frame, position] = await Promise.all([call<Frame>('getMoreButtonFrame'), getViewer()?.measure()]);
      return frame && position ? { ...frame, x: frame.x + position.x, y: frame.y + position.y } : NO_FRAME;
    },
  };
}

/** For operations that callers of this interface don't wait for. */
function ignoreFailure(running: Promise<unknown>) {
  running.catch(() => {});
}

export type DocumentViewOperations = ReturnType<typeof createDocumentViewOperations>;
