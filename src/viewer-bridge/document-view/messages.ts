/**
 * What crosses between the app and the viewer page. Both sides are built from this file.
 *
 * The page knows bytes and ids, the app knows paths. `File` stands for the place where the two meet: the page sends a
 * `PageFile`, the bridge writes it and hands the app its path.
 */

import type { AtPageRevision } from '@/xfdf/pageSteps';

export type PlatformName = 'android' | 'ios';

/** A file made by the page. */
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

/** A toolbar of the page's own by its id, or one that the app composes. */
export type AnnotationToolbar = string | CustomToolbar;

/** Where somebody reads and works, so that a viewer that opens anew goes on there. */
export interface ViewState extends AtPageRevision {
  pageNumber: number;
  /** How far the page is scrolled through, as a share of its height, and the sheet of pages sideways. */
  top: number;
  left: number;
  zoom: number;
  toolbar: string;
  tool?: string;
}

/** Sent whole at every change; the page compares. A property that is absent was not given. */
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
  bookmarkLists?: string;
  /** Both come with `document`, and count only then. */
  manipulationSteps?: string;
  /** The service's number for the pages as they are after these steps; absent where it doesn't count. */
  pageRevision?: number;
  /** For the first file. */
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

/** The error of `applyRedaction` when parts of the file that can't be cleaned hold the same words. */
export const REDACTED_TEXT_REMAINS = 'redacted_text_remains';

/** Operations on the open document. Pages count from 1. The page answers names missing here with no result. */
export interface ViewerOperations<File = PageFile> {
  getPageCount(): number;
  getDataAnalytics(): DocumentAnalytics;
  /** None until the file is open. */
  getViewState(): ViewState | undefined;
  saveDocument(): File;
  /** As if the viewer's own way out had been pressed. */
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
  /** Forgets every change of them since the opening: they are as the file has them, or gone. Tells nobody. */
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

  getImageSignedUrls(addresses: Record<string, string>): void;
  setStampImageData(id: string, pageNumber: number, image: string): void;
  setStampImageAsLoading(id: string, pageNumber: number, placeholder: string, color: string): void;
  setStampImageDataCustom(
    id: string,
    pageNumber: number,
    address: string,
    remoteId: string,
    xfdfCommand: string,
    imageData: string,
    action: string,
    migrateSignature: string,
    isMigrateData: boolean,
  ): void;
  /** Addresses by picture id on the Android road, a list of them on the other. */
  saveSignature(addresses: Record<string, string> | string[]): void;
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
   * One `PageChange` or a list of them, as JSON. Ends when all is done; a failure leaves the pages behind everybody else's.
   * An empty list frees the page tools: what was asked with them is done, or refused.
   */
  importManipulationSteps(changes: string): void;
  addBookmark(pageEntry: string): void;
  discardAddBookmark(pageNumber: number): void;

  /** Both measured inside the page; the bridge adds the place of the frame. */
  getTopToolbarBottomY(): number;
  getMoreButtonFrame(): Frame;
}

/** "password": one is needed, or the given one is wrong. "damaged": not a readable PDF. */
type FileState = 'open' | 'password' | 'damaged';

export interface FileReport<File = PageFile> {
  state: FileState;
  /** Page 1 as JPEG, of a file that opened. */
  firstPage?: File;
}

/** The engine without a viewer: each call brings its own file and leaves nothing open. */
export interface EngineOperations {
  /** `longSide` is that of the picture. */
  inspectFile(bytes: ArrayBuffer, password: string, longSide: number): FileReport;
  /** Fails when no page could be saved from the file. */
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
  /** The picture as data URL. */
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
  onFormFieldValueChanged: { fields: FormFieldChange[] };
  handleDataUndoRedoCenter: UndoRedoStep;
  onAddNewStamp: NewStamp;

  onGetUserListSignature: object;
  onProgressLoadingSignature: { progress: number };
  /** A PNG picture. */
  onAddNewSignature: { onSignatureChangeValue: File };
  onDeleteSignature: { onSignatureChangeValue: number[] };

  /** These five ask: nothing has happened to the pages yet. `totalPages` is how many there will be. */
  onAddedBlankedPages: { pageNumbers: number[]; totalPages: number };
  onRotatePages: { pageNumbers: number[] };
  onDeletePages: { pageNumbers: number[]; totalPages: number; deletedAnnotIds: string[] };
  onMovePages: { pagesToMove: number; insertBeforePage: number };
  /** `path`: the document with the added pages; the open one is as it was. */
  onFileAdded: AddedFile & { path: File };
  startSaveToTavixStorage: { uri: string };

  /** `path`: the written file; the empty text when writing failed, absent in the other modes. */
  onShowConfirmApplyRedactPopUp: {
    redactionMode: string;
    isFromPageTool?: boolean;
    path?: File | '';
    /** Marks and fields that told of what was blacked out: they go when the service takes the file. */
    deletedAnnotIds?: string[];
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

/** The fields of each event. `true` and texts: the event's own key carries the value and there are no fields. */
export type ViewerEvents<File = PageFile> = {
  [Name in keyof EventFields<File>]: EventFields<File>[Name] extends true | string
    ? EventFields<File>[Name]
    : EventFields<File>[Name] & AtPageRevision;
};

export type EventName = keyof ViewerEvents;

/** One event as the page sends it: its name as a key, its fields beside it. */
export type NativeEvent<Name extends EventName = EventName> = {
  [Key in Name]: ViewerEvents[Key] extends true | string
    ? { [Own in Key]: ViewerEvents[Key] } & AtPageRevision
    : { [Own in Key]: true } & ViewerEvents[Key];
}[Name];

/** What the page can't do from inside its frame. */
export interface HostServices {
  /**
   * What lies at an address that the app has given, or beside one: storages answer no page without an origin of its own.
   * Fails for every other address.
   */
  readFile(address: string): ArrayBuffer;
  /** A file that the user chose for the page is read: if it was photographed for that, it is of no more use. */
  discardPhoto(name: string): void;
  copyText(text: string): void;
  /** For words whose page is gone. */
  offerToCopy(text: string): void;
  /** Opens web and mail addresses; all others are ignored. */
  openAddress(address: string): void;
}

type Arguments<Operations, Name extends keyof Operations> = Operations[Name] extends (...given: infer Given) => unknown
  ? Given
  : never;

type CallResult = { value?: unknown; error?: undefined } | { error: string };

export type ToPage =
  /** The answer to "ready", always first. */
  | { type: 'start'; platform: PlatformName }
  | { type: 'properties'; properties: PageProperties }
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
  /** The page listens. The engine may still be starting: calls that need it wait inside the page. */
  | { type: 'ready' }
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
