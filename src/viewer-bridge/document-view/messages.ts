/**
 * Messages between the app and the viewer page, which are both built with this file. The page can't access file paths.
 * It sends a `PageFile`, and the bridge saves it and gives its path to the app. The type parameter `File` stands for
 * either.
 */

import type { AtPageRevision, RedactedArea } from '@/xfdf/pageSteps';

export type PlatformName = 'android' | 'ios';

/** A file created by the page. */
export interface PageFile {
  kind: 'file';
  name: string;
  mimeType: string;
  bytes: ArrayBuffer;
}

export interface Frame {
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface CustomToolbarItem {
  id: string;
  name: string;
  icon: string;
}

interface CustomToolbar {
  id: string;
  name: string;
  icon: string;
  items: (string | CustomToolbarItem)[];
}

/** The ID of a built-in toolbar, or a custom toolbar. */
export type AnnotationToolbar = string | CustomToolbar;

/** An area that is marked for redaction, but not redacted yet. */
export interface MarkedArea {
  pageNumber: number;
  /** Left, bottom, right and top, in the units of the page. */
  boxes: [number, number, number, number][];
}

/** What the user sees and hasn't finished, restored when the document is reopened. */
export interface ViewState extends AtPageRevision {
  pageNumber: number;
  /** Scroll position: `top` as a fraction of the page's height, `left` of the width of the scrolled area. */
  top: number;
  left: number;
  zoom: number;
  toolbar: string;
  tool?: string;
  /** Styles of all tools, by their names. */
  styles?: Record<string, { color: string; width: number; opacity: number }>;
  redactionAreas?: MarkedArea[];
}

/** Sent completely on every change; the page compares the values. Undefined properties were not set. */
export interface PageProperties {
  document?: string;
  documentExtension?: string;
  password?: string;
  roleOfDocument?: string;
  annotationManagerEditMode?: 'own' | 'all';
  currentUser?: string;
  documentService?: string;
  isImageOnRemoteStorage?: boolean;
  roleRedactionDocuments?: string;
  annotationToolbars?: AnnotationToolbar[];
  disabledElements?: string[];
  disabledTools?: string[];
  initialToolbar?: string;
  bottomToolbar?: string[];
  annotationMenuItems?: string[];
  longPressMenuItems?: string[];
  leadingNavButtonIcon?: string;
  useStylusAsPen?: boolean;
  /** True while a sheet of the app, such as the comments on phones, covers the lower part of the pages. */
  isCoveredBelow?: boolean;
  bookmarkLists?: string;
  /** This and `pageRevision` only take effect together with a new `document`. */
  manipulationSteps?: string;
  /** Revision of the pages after these steps. Undefined if the server doesn't count page changes. */
  pageRevision?: number;
  /** Only used for the first file. */
  initialViewState?: ViewState;
}

export interface AnnotationReference {
  id: string;
  pageNumber: number;
}

interface AnnotationFlagChange extends AnnotationReference {
  flag: string;
  flagValue: boolean;
}

interface DocumentAnalytics {
  fieldCount: number;
  isLinearized: boolean;
  heightFirstPage: number;
  widthFirstPage: number;
}

export type SyncStatus = 'progressing' | 'success' | 'none';

/**
 * Error of `applyRedaction` if redacted text remains in parts of the file that can't be cleaned. If that is an attached
 * file, a colon and its name follow.
 */
export const REDACTED_TEXT_REMAINS = 'redacted_text_remains';

/** Error of `applyRedaction` if a marked area can't be redacted, though a larger one may. */
export const REDACTION_AREA_UNSUITABLE = 'redaction_area_unsuitable';

/** Operations on the open document. Page numbers start at 1. Calls of unknown operations resolve to undefined. */
export interface ViewerOperations<File = PageFile> {
  getPageCount(): number;
  getDataAnalytics(): DocumentAnalytics;
  /** Returns undefined until the file is open. */
  getViewState(): ViewState | undefined;
  saveDocument(): File;
  /** Same as pressing the viewer's back button. */
  handleBackButton(): void;
  setCurrentToolbar(toolbar: string): void;
  setAnnotationToolbars(toolbars: AnnotationToolbar[]): void;

  importAnnotationCommand(
    commands: string[],
    isInitialLoad: boolean,
    isLastBatch?: boolean,
    isFirstImport?: boolean,
  ): void;
  importSingleUndoableAnnotationCommand(command: string): void;
  importAnnotationCommandWithObjectJsonAndInitUndoRedoProperties(values: string[]): void;
  isFinishImportXfdfFirstTime(): boolean;
  exportAnnotations(choice: { annotList: AnnotationReference[] }): string;
  getAnnotationListOnPage(pageNumber: number): AnnotationReference[];

  deleteAnnotations(annotations: AnnotationReference[]): void;
  deleteAnnotationsWithOptions(annotations: AnnotationReference[], isExported: boolean): void;
  /** Discards all changes of these annotations since the document was opened, without sending an event. */
  resetAnnotations(ids: string[]): void;
  selectAnnotation(id: string, pageNumber: number): void;
  setFlagsForAnnotations(changes: AnnotationFlagChange[]): void;
  getCustomDataForAnnotation(id: string, pageNumber: number, key: string): string;
  setAnnotationCustomData(id: string, pageNumber: number, data: Record<string, string>): void;
  deleteAnnotationCustomData(id: string, pageNumber: number, keys: string[]): void;
  setAnnotationSelectable(id: string, isSelectable: boolean): void;

  saveUndoRedoValue(values: string[], isImported: boolean): void;
  beginGroupingUndo(): void;
  endGroupingUndo(): void;

  getImageSignedUrls(urls: Record<string, string>): void;
  setStampImageData(id: string, pageNumber: number, image: string): void;
  setStampImageAsLoading(id: string, pageNumber: number, placeholder: string, color: string): void;
  setStampImageDataCustom(
    id: string,
    pageNumber: number,
    url: string,
    remoteId: string,
    xfdfCommand: string,
    imageData: string,
    action: string,
    migrateSignature: string,
    isMigrateData: boolean,
  ): void;
  /** URLs by image ID on Android, a list of URLs on iOS. */
  saveSignature(urls: Record<string, string> | string[]): void;
  setIsAlreadyGotListUserSignatures(hasList: boolean): void;
  selectSignatureTool(): void;

  applyRedaction(): void;
  discardChangesRedaction(): void;
  onKeepEditingRedaction(): void;
  setIsRedactionMode(isRedacting: boolean): void;
  setIsRedactionProgressAgain(isAsked: boolean): void;

  setCurrentUser(email: string): void;
  setIsEditable(isEditable: boolean): void;
  setSyncDocumentStatus(status: SyncStatus): void;
  onFinishSyncFileS3(isStored: boolean): void;
  setIsLocalFileTavixStorage(isStored: boolean): void;
  setIsOpenAnotherAppFromTavixApp(isOpen: boolean): void;
  checkRNCallApiReloadDocumentSilent(): boolean;
  onShowReloadDocumentNotice(): void;
  /**
   * Applies one `PageChange` or a list of them, as JSON. If that fails, the pages are out of date. An empty list
   * unlocks the page tools after a request has succeeded or failed.
   */
  importManipulationSteps(changes: string): void;
  addBookmark(pageEntry: string): void;
  discardAddBookmark(pageNumber: number): void;

  /** This and the frame below are relative to the page. The bridge adds the position of the web view. */
  getTopToolbarBottomY(): number;
  getMoreButtonFrame(): Frame;
}

/** "password": one is needed, or the given one is wrong. "damaged": not a readable PDF. */
type FileState = 'open' | 'password' | 'damaged';

export interface FileReport<File = PageFile> {
  state: FileState;
  /** Page 1 as JPEG, if the file could be opened. */
  firstPage?: File;
}

/** PDFium operations without a viewer. Each one opens its own file and closes it again. */
export interface EngineOperations {
  /** `longSide` is the length of the image's longer side. */
  inspectFile(bytes: ArrayBuffer, password: string, longSide: number): FileReport;
  /** Throws if no page can be recovered. */
  repairFile(bytes: ArrayBuffer): PageFile;
}

export type PageOperations = ViewerOperations & EngineOperations;
export type OperationName = keyof PageOperations;

export interface FormFieldChange {
  fieldName: string;
  fieldValue: string | boolean;
  annotationId?: string;
  page?: number;
}

export interface ExportedCommand {
  action?: 'add' | 'modify' | 'delete';
  xfdfCommand: string;
  annotationType?: string;
  imageRemoteId?: string;
}

export interface NewStamp {
  /** The image as data URL. */
  uriStampImage: string;
  annotId: string;
  pageNumber: number;
  xfdfCommand: string;
  migrateSignature: string;
  totalSignaturesMigrate: number;
  isMigrateData: boolean;
}

export interface UndoRedoStep {
  annotationId: string;
  xfdf: string;
  action: string;
  isDeleteAnnot: boolean;
  /** False if the step was redone. */
  isUndo: boolean;
}

export interface AddedFile {
  pageNumber: number;
  mimeType: string;
  fileURL: string;
  totalPagesBeforeMerge: number;
  totalPages: number;
  /** 0 camera, 1 photo library, 2 file. */
  typeMergePage: number;
}

interface EventFields<File> {
  onDocumentLoaded: true;
  onDocumentError: string;

  onLeadingNavButtonPressed: object;
  onHandleDocumentOnMyDevice: object;
  onMoreButtonPressed: object;
  onCommentHistoryPressed: object;
  onNotesHistoryPressed: object;
  onSharePressed: object;
  onShowModalRequestPermissionEdit: object;
  onShowModalRequestPermissionComment: object;
  onAnnotationToolbarItemPress: { id: string };
  onCurrentToolbarChanged: { toolbar: string };
  onToolChanged: { previousTool: string; tool: string };
  onAnnotationMenuPress: { annotationMenu: string; annotations: { id: string; parentId?: string }[] };

  onExportAnnotationCommand: ExportedCommand;
  onFormFieldValueChanged: { fields: FormFieldChange[]; isUndo?: boolean };
  handleDataUndoRedoCenter: UndoRedoStep;
  onAddNewStamp: NewStamp;

  onGetUserListSignature: object;
  onProgressLoadingSignature: { progress: number };
  /** A PNG image. */
  onAddNewSignature: { onSignatureChangeValue: File };
  onDeleteSignature: { onSignatureChangeValue: number[] };

  /** The next five are requests: the pages haven't changed yet. `totalPages` is the number of pages afterwards. */
  onAddedBlankedPages: { pageNumbers: number[]; totalPages: number };
  onRotatePages: { pageNumbers: number[] };
  onDeletePages: { pageNumbers: number[]; totalPages: number; deletedAnnotIds: string[] };
  onMovePages: { pagesToMove: number; insertBeforePage: number };
  /** `path` is the document including the added pages. The open document hasn't changed. */
  onFileAdded: AddedFile & { path: File };
  startSaveToTavixStorage: { uri: string };

  /** `path` is the saved file. Empty if saving failed, undefined in other modes. */
  onShowConfirmApplyRedactPopUp: {
    redactionMode: string;
    isFromPageTool?: boolean;
    path?: File | '';
    /** Annotations that contain redacted content. They are deleted once the server has stored the file. */
    deletedAnnotIds?: string[];
    /** Form fields that contained redacted content, with their new values. */
    clearedFields?: FormFieldChange[];
    /** The server also deletes what other users add there before they know of the redaction. */
    redactedAreas?: RedactedArea[];
  };
  onUserBookmarkEvent: {
    onUserBookmarkEventType: 'onUserBookmarkAddPage' | 'onUserBookmarkRemovePage';
    pageNumbers: number[];
    totalPages: number;
    byPassTitleInputPopUp: boolean;
  };

  onDismissLoading: { onDismissLoadingStatus: boolean };
  onTrackingEvents: { eventName: string; eventInfo: string; pageNumbers?: number[]; eventData?: unknown };
  onLogCrashEvents: { eventName: string; eventInfo: string };
}

/** Fields of each event. For `true` and strings, the event's own key contains the value, and there are no fields. */
export type ViewerEvents<File = PageFile> = {
  [Name in keyof EventFields<File>]: EventFields<File>[Name] extends true | string
    ? EventFields<File>[Name]
    : EventFields<File>[Name] & AtPageRevision;
};

export type EventName = keyof ViewerEvents;

/** An event as the page sends it: its name as a key, next to its fields. */
export type NativeEvent<Name extends EventName = EventName> = {
  [Key in Name]: ViewerEvents[Key] extends true | string
    ? { [Own in Key]: ViewerEvents[Key] } & AtPageRevision
    : { [Own in Key]: true } & ViewerEvents[Key];
}[Name];

/** Functions that the app provides, because the page can't do this inside its frame. */
export interface HostServices {
  /**
   * Returns the file at a URL given by the app, or at the same origin. The page can't fetch it, because storage servers
   * reject requests without an origin. Throws for other URLs.
   */
  readFile(url: string): ArrayBuffer;
  /** Called when a file chosen by the user has been read. A photo taken for this purpose is then deleted. */
  discardPhoto(name: string): void;
  copyText(text: string): void;
  /** Offers text for copying if its page was deleted while the user was typing. */
  offerToCopy(text: string): void;
  /** Opens web and email addresses. Ignores all others. */
  openUrl(url: string): void;
  /** Returns true if the user accepts that the digital signatures in the document become invalid. */
  confirmSignatureLoss(): boolean;
}

type Arguments<Operations, Name extends keyof Operations> = Operations[Name] extends (...given: infer Given) => unknown
  ? Given
  : never;

type CallResult = { value?: unknown; error?: undefined } | { error: string };

export type ToPage =
  /** Response to "ready". Always the first message. */
  | { type: 'start'; platform: PlatformName }
  | { type: 'properties'; properties: PageProperties }
  /** `difference` of `serviceClock`. */
  | { type: 'clock'; difference: number }
  /** True: finger and pen draw, two fingers scroll. False: only the pen draws. */
  | { type: 'penMode'; drawsWithFinger: boolean }
  | {
      [Name in OperationName]: {
        type: 'call';
        callId: number;
        operation: Name;
        arguments: Arguments<PageOperations, Name>;
      };
    }[OperationName]
  | ({ type: 'answer'; requestId: number } & CallResult);

export type FromPage =
  /** The page can receive messages. Calls that need PDFium are queued until it has loaded. */
  | { type: 'ready' }
  /** The user touches or clicks the page. */
  | { type: 'touch' }
  /** The user scrolls or types. Sent only in browsers, at most once a second. */
  | { type: 'activity' }
  | { type: 'event'; event: NativeEvent }
  | ({ type: 'result'; callId: number } & CallResult)
  | {
      [Name in keyof HostServices]: {
        type: 'request';
        requestId: number;
        service: Name;
        arguments: Arguments<HostServices, Name>;
      };
    }[keyof HostServices];
