import { ObservableValue } from '@/platform/basics/observableValue';
import { currentUserId } from '@/services/requests/currentUser';
import { startLoading } from '@/services/requests/loading';
import { dispatch, getState } from '@/services/storeAccess';
import { setLoadingApp } from '@/state/app/appSlice';
import type { DocumentDetail } from '@/state/document/documentState';
import type { ScreenKey } from '@/state/navigation/navigationService';
import { mergeCommentsObject } from '@/state/viewer/viewerSlice';
import type { DocumentViewOperations } from '@/viewer-bridge/document-view/documentViewOperations';
import type { AnnotationItem } from '@/xfdf/annotationDetail';
import { closeDocument } from './closeDocument';

/** What sending changes needs of a viewer. */
export type EmittingViewer = Pick<OpenViewer, 'document'>;

const noDocument: DocumentDetail = {};

/** The viewer of an open document. Also serves as the `ref` of its `DocumentView`. */
export class OpenViewer {
  /** Null once the viewer is closed. */
  current: DocumentViewOperations | null = null;
  hasLoaded = false;
  /** Stays open on sign-out, so another user may sign in over it. Empty for guests. */
  readonly openedBy = currentUserId();
  readonly password: ObservableValue<string | undefined>;
  readonly reloadNotice = new ObservableValue({ isOpen: false, message: '' });
  private stopLoading?: () => void;
  private closedDocument?: DocumentDetail;

  constructor(
    readonly id: string,
    password?: string,
    /** The screen that shows it. */
    readonly screen?: ScreenKey,
  ) {
    this.password = new ObservableValue(password);
  }

  /** The document of this viewer, whatever other screens work on. After closing, it stays as it was. */
  get document(): DocumentDetail {
    return this.closedDocument ?? getState().document.viewerDocuments[this.id] ?? noDocument;
  }

  /** Empty for files of the device. */
  get documentId(): string {
    return this.document._id ?? '';
  }

  /** Tells the user that the document must be reloaded. Without a message, that their access has changed. */
  showReloadNotice(message = this.reloadNotice.get().message) {
    this.reloadNotice.set({ isOpen: true, message });
  }

  /** Updates the comment panels. After closing, they belong to the next document. */
  mergeComments(annotations: AnnotationItem[]) {
    if (this.current && annotations.length > 0) dispatch(mergeCommentsObject({ annotations }));
  }

  end() {
    this.closedDocument = this.document;
    closeDocument(this.id);
    this.setBusy(false);
  }

  /** Shows the loading overlay while the viewer processes the whole file. */
  setBusy(isBusy: boolean) {
    if (isBusy) this.stopLoading ??= startLoading(setLoadingApp);
    else {
      this.stopLoading?.();
      this.stopLoading = undefined;
    }
  }
}
