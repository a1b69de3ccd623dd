import { isIOS } from '@/platform/platformInfo';
import type { AnnotationCustomData, XfdfCommand } from '@/xfdf/annotationDetail';
import { PDFCore } from '@/xfdf/pdfCore';
import { Config, type ConfigValue } from './document-view/Config';
import type { AnnotationReference } from './document-view/messages';
import type { DocumentViewOperations } from './document-view/viewerOperations';

type Viewer = DocumentViewOperations | null;

interface ViewerPlatform {
  leadingNavButtonIcon: string;
  bottomToolbar: ConfigValue<'Buttons'>[];

  /** The app fills the viewer's undo store, from which the viewer also learns of replies. Else it has no need of either. */
  hasUndoStore: boolean;
  /** One command as one step that can be undone. */
  importCommand(viewer: Viewer, command: XfdfCommand): Promise<unknown>;
  removeAnnotations(viewer: Viewer, annotations: AnnotationReference[], isExported: boolean): Promise<unknown>;

  /** New stamps come with their picture inside: the app uploads it. Else the viewer exports them once that is done. */
  exportsStampsWithImage: boolean;
  /** Tells a signature from other pictures. */
  isSignature(customData: AnnotationCustomData, lastTool: string): boolean;
  /** The saved signatures take a while, and their tool must then be chosen again. */
  loadsSignaturesSlowly: boolean;

  /** What the viewer says when the user stopped the loading, and when the file is none that it could ever open. */
  cancelledMessage?: string;
  unreadableFileMessage?: string;
  /** A viewer with a new password may tell of the old failure once more, and needs a moment before it takes one. */
  repeatsPasswordFailure: boolean;
  passwordDelayMs: number;

  /** The annotations are brought up to date whenever the viewer is seen again. */
  reloadsOnReturn: boolean;
  /** The viewer itself sent the user away, to take a picture. */
  sentUserAway(viewer: Viewer): Promise<boolean | undefined>;
  /** The viewer waits until it hears that its file is stored. */
  waitsForStoredFile: boolean;
  /** The warning that redaction can't be undone may be switched off. */
  canSkipRedactionWarning: boolean;

  /** A download goes into the device's folder for them. Else the user chooses a place. */
  hasDownloadFolder: boolean;
  /** For how long a menu must have been gone before the system shows a sheet. */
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

/** The viewers of the two systems want several things done differently: here stands all of it. */
export const viewerPlatform = isIOS ? ios : android;
