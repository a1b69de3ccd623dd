import { isIOS } from '@/platform/platformInfo';
import type { AnnotationCustomData, XfdfCommand } from '@/xfdf/annotationDetail';
import { PDFCore } from '@/xfdf/pdfCore';
import { Config, type ConfigValue } from './document-view/Config';
import type { DocumentViewOperations } from './document-view/documentViewOperations';
import type { AnnotationReference } from './document-view/messages';

type Viewer = DocumentViewOperations | null;

interface ViewerPlatform {
  leadingNavButtonIcon: string;
  bottomToolbar: ConfigValue<'Buttons'>[];

  /** True if the app fills the viewer's undo store, through which the viewer also receives replies. */
  hasUndoStore: boolean;
  /** Imports a command as a single undo step. */
  importCommand(viewer: Viewer, command: XfdfCommand): Promise<unknown>;
  removeAnnotations(viewer: Viewer, annotations: AnnotationReference[], isExported: boolean): Promise<unknown>;

  /**
   * True if new stamps contain their image, which the app then uploads. Otherwise, the viewer exports them after the
   * upload.
   */
  exportsStampsWithImage: boolean;
  /** Distinguishes signatures from image stamps. */
  isSignature(customData: AnnotationCustomData, lastTool: string): boolean;
  /** True if loading the saved signatures takes long. The signature tool must be selected again afterwards. */
  loadsSignaturesSlowly: boolean;

  /** Error messages of the viewer: the user has cancelled the download, or the file can't be opened at all. */
  cancelledMessage?: string;
  unreadableFileMessage?: string;
  /** The viewer may report a wrong password more than once, and needs a delay before it accepts a new one. */
  repeatsPasswordFailure: boolean;
  passwordDelayMs: number;

  /** Reloads the annotations whenever the user returns to the viewer. */
  reloadsOnReturn: boolean;
  /** Resolves to true if the viewer itself opened another app, such as the camera. */
  sentUserAway(viewer: Viewer): Promise<boolean | undefined>;
  /** The viewer waits for `onFinishSyncFileS3` after saving. */
  waitsForStoredFile: boolean;
  /** True if the viewer can skip the warning on leaving redaction mode. */
  canSkipRedactionWarning: boolean;

  /** True if downloads go to the device's download folder. Otherwise, the user chooses where to save them. */
  hasDownloadFolder: boolean;
  /** Delay between closing a menu and opening a system sheet. */
  sheetDelayMs: number;
  reportsOpenings: boolean;
}

const { Buttons, Tools } = Config;

const android: ViewerPlatform = {
  leadingNavButtonIcon: 'ic_arrow_back_white_24dp',
  bottomToolbar: [Buttons.outlineListButton, Buttons.thumbnailsButton],
  hasUndoStore: true,
  importCommand: async (viewer, command) => viewer?.importAnnotationCommand([command]),
  removeAnnotations: async (viewer, annotations) => viewer?.deleteAnnotations(annotations),
  exportsStampsWithImage: false,
  isSignature: (_customData, lastTool) => lastTool !== Tools.annotationCreateStamp,
  loadsSignaturesSlowly: false,
  cancelledMessage: 'Download was cancelled.',
  repeatsPasswordFailure: true,
  passwordDelayMs: 150,
  reloadsOnReturn: false,
  sentUserAway: async (viewer) => viewer?.checkRNCallApiReloadDocumentSilent().catch(() => false),
  waitsForStoredFile: true,
  canSkipRedactionWarning: true,
  hasDownloadFolder: true,
  sheetDelayMs: 0,
  reportsOpenings: false,
};

const ios: ViewerPlatform = {
  leadingNavButtonIcon: 'basic-chevron-left',
  bottomToolbar: [],
  hasUndoStore: false,
  importCommand: async (viewer, command) => viewer?.importSingleUndoableAnnotationCommand(command),
  removeAnnotations: async (viewer, annotations, isExported) =>
    viewer?.deleteAnnotationsWithOptions(annotations, isExported),
  exportsStampsWithImage: true,
  isSignature: (customData) => PDFCore.isSignatureNodeWithCustomDatas(customData),
  loadsSignaturesSlowly: true,
  unreadableFileMessage: 'Unknown error',
  repeatsPasswordFailure: false,
  passwordDelayMs: 0,
  reloadsOnReturn: true,
  sentUserAway: async () => false,
  waitsForStoredFile: false,
  canSkipRedactionWarning: false,
  hasDownloadFolder: false,
  sheetDelayMs: 500,
  reportsOpenings: true,
};

/** Differences between the viewers on Android and iOS. */
export const viewerPlatform = isIOS ? ios : android;
