/*
 * Builds the object through which the app operates the viewer page. Most operations pass their
 * arguments straight to `callPage`, which looks up the current viewer for each call and resolves
 * to undefined if there is none. Imports take a longer path: the app may first transform the
 * commands, then the page gets them, then the app is notified. Positions from the page are shifted
 * by the measured position of the viewer, so that the app gets window coordinates.
 */
import { isIOS } from '@/platform/platformInfo';
import type { AnnotationReference, Frame, OperationName, ViewerOperations } from './messages';
import { createUnsupportedOperations } from './unsupported';

/** Operations that are forwarded to the page unchanged. */
const forwardedNames = [
  'getPageCount',
  'saveDocument',
  'getDataAnalytics',
  'getViewState',
  'handleBackButton',
  'setCurrentToolbar',
  'setAnnotationToolbars',
  'exportAnnotations',
  'deleteAnnotations',
  'resetAnnotations',
  'selectAnnotation',
  'setFlagsForAnnotations',
  'getCustomDataForAnnotation',
  'setAnnotationCustomData',
  'deleteAnnotationCustomData',
  'setAnnotationSelectable',
  'importAnnotationCommandWithObjectJsonAndInitUndoRedoProperties',
  'saveUndoRedoValue',
  'setStampImageData',
  'setStampImageAsLoading',
  'setStampImageDataCustom',
  'getImageSignedUrls',
  'saveSignature',
  'setIsAlreadyGotListUserSignatures',
  'importManipulationSteps',
  'addBookmark',
  'discardAddBookmark',
  'applyRedaction',
  'onKeepEditingRedaction',
  'discardChangesRedaction',
  'setIsRedactionMode',
  'setIsRedactionProgressAgain',
  'setCurrentUser',
  'setSyncDocumentStatus',
  'onFinishSyncFileS3',
  'setIsOpenAnotherAppFromTavixApp',
  'setIsLocalFileTavixStorage',
  'checkRNCallApiReloadDocumentSilent',
  'onShowReloadDocumentNotice',
] as const satisfies OperationName[];

/** Without a mounted viewer, operations resolve to undefined. */
type Forwarded = {
  /**
   * Keeps each operation's own parameters but makes the result a promise that may be undefined, so
   * `getPageCount` gives `Promise<number | undefined>`. With `string` as the file type,
   * `saveDocument` gives a path.
   */
  [Name in (typeof forwardedNames)[number]]: (
    ...given: Parameters<ViewerOperations<string>[Name]>
  ) => Promise<ReturnType<ViewerOperations<string>[Name]> | undefined>;
};

export interface MountedViewer {
  call(operation: string, ...given: unknown[]): Promise<unknown>;
  /** Returns the position of the page in the window. */
  measure(): Promise<{ x: number; y: number }>;
}

/** Called before and after imports, only on iOS. */
export interface ImportCallbacks {
  /**
   * `isInitialLoad` is false for a single undoable command and left out for `importAnnotations`.
   * Those two use only the first returned element, while `importAnnotationCommand` sends the whole
   * list.
   */
  transformXfdfCommandsBeforeImport?(commands: string[], isInitialLoad?: boolean): Promise<string[]>;
  onDidImportAnnotations?(): void;
}

/**
 * Callers get this same object whenever no frame is known, so it must not be modified.
 */
export const NO_FRAME: Frame = { x: 0, y: 0, width: 0, height: 0 };

/**
 * Takes getters instead of values, so one operations object stays usable when the viewer is
 * mounted later or the callbacks change.
 */
export function createDocumentViewOperations(
  getViewer: () => MountedViewer | undefined,
  getCallbacks: () => ImportCallbacks,
) {
  type Given = unknown[];
  // Being async, this returns a promise even without a viewer, so callers can await it in either
  // case.
  const callPage = async (operation: string, ...given: Given) => getViewer()?.call(operation, ...given);
  const call = <Result = void>(operation: OperationName, ...given: Given) =>
    callPage(operation, ...given) as Promise<Result | undefined>;
  const callOnIOS = (operation: OperationName, ...given: Given) =>
    isIOS ? call(operation, ...given) : Promise.resolve(undefined);

  const forwarded = Object.fromEntries(
    forwardedNames.map((name) => [name, (...given: Given) => call(name, ...given)]),
  ) as unknown as Forwarded;
  const unsupported = createUnsupportedOperations(callPage);

  /** If the transformation fails, returns the commands unchanged. */
  async function transform(commands: string[], ...isInitialLoad: boolean[]) {
    const change = isIOS ? getCallbacks().transformXfdfCommandsBeforeImport : undefined;
    try {
      // The `await` is needed here: without it, a rejected promise would leave the function
      // without reaching the `catch`, and the import would fail instead of using the original
      // commands.
      return change ? await change(commands, ...isInitialLoad) : commands;
    } catch {
      return commands;
    }
  }

  const notifyImported = () => {
    if (isIOS) getCallbacks().onDidImportAnnotations?.();
  };

  // The order matters: `importAnnotations` below must come after the spread `unsupported`, whose
  // operation of the same name it replaces and calls.
  return {
    ...forwarded,
    ...unsupported,

    async importAnnotationCommand(commands: string[], isInitialLoad = false, third = true, fourth = false) {
      // Checked before the transformation, so that without a viewer neither callback runs.
      if (!getViewer()) return undefined;
      const transformed = await transform(commands, isInitialLoad);
      // Only iOS gets four arguments. For `(['a'], true)`, the page receives `['a'], true, true,
      // false` there and `['a'], true` on Android.
      const onlyOnIOS = isIOS ? [third, fourth] : [];
      const result = await call('importAnnotationCommand', transformed, isInitialLoad, ...onlyOnIOS);
      notifyImported();
      return result;
    },

    async importSingleUndoableAnnotationCommand(command?: string) {
      if (!isIOS || !getViewer() || !command) return undefined;
      const [transformed] = await transform([command], false);
      // The app can drop the command by returning an empty list or an empty string. Nothing is
      // imported then, and no notification follows.
      if (!transformed) return undefined;
      const result = await call('importSingleUndoableAnnotationCommand', transformed);
      notifyImported();
      return result;
    },

    async importAnnotations(xfdf: string, isReplacing = false) {
      if (!getViewer()) return undefined;
      const [transformed] = await transform([xfdf]);
      // Unlike above, an empty transformation result doesn't cancel the import: the original
      // `xfdf` is used.
      const result = unsupported.importAnnotations(transformed || xfdf, isReplacing);
      notifyImported();
      return result;
    },

    deleteAnnotationsWithOptions: (annotations: AnnotationReference[], isExported = true) =>
      callOnIOS('deleteAnnotationsWithOptions', annotations, isExported),
    beginGroupingUndo: () => callOnIOS('beginGroupingUndo'),
    endGroupingUndo: () => callOnIOS('endGroupingUndo'),
    setIsEditable: (isEditable: boolean) => callOnIOS('setIsEditable', isEditable),
    selectSignatureTool: () => callOnIOS('selectSignatureTool'),
    // The reverse of `callOnIOS`: the page is asked only on other platforms. Callers must tell
    // undefined on iOS from a real false.
    isFinishImportXfdfFirstTime: async () => (isIOS ? undefined : call<boolean>('isFinishImportXfdfFirstTime')),

    getAnnotationsOnPage: (pageNumber: number) =>
      call<ReturnType<ViewerOperations['getAnnotationListOnPage']>>('getAnnotationListOnPage', pageNumber),
    setFlagForAnnotations: forwarded.setFlagsForAnnotations,

    saveSignatureAndroid: (urls: Record<string, string>) => call('saveSignature', urls),
    saveSignatureIOS: (urls: string[]) => call('saveSignature', urls),
    setStampImageAsLoadingConvenient: (id: string, pageNumber: number) =>
      forwarded.setStampImageAsLoading(id, pageNumber, 'loading-placeholder', '#F2F2F7'),

    /** Relative to the window, like the frame below. */
    async getTopToolbarBottomY() {
      // Compares with undefined because 0 is a valid bottom: with the page at y = 20, it gives 20,
      // not 0.
      const [bottom, position] = await Promise.all([call<number>('getTopToolbarBottomY'), getViewer()?.measure()]);
      return bottom === undefined || !position ? 0 : bottom + position.y;
    },
    async getMoreButtonFrame(): Promise<Frame> {
      const [frame, position] = await Promise.all([call<Frame>('getMoreButtonFrame'), getViewer()?.measure()]);
      return frame && position ? { ...frame, x: frame.x + position.x, y: frame.y + position.y } : NO_FRAME;
    },
  };
}

export type DocumentViewOperations = ReturnType<typeof createDocumentViewOperations>;
