import { ObservableValue } from '@/platform/basics/observableValue';
import { startLoading } from '@/services/requests/loading';
import { setLoadingApp } from '@/state/app/appSlice';
import type { DocumentViewOperations } from '@/viewer-bridge/document-view/viewerOperations';

/** The viewer of an open document. Also serves as the `ref` of its `DocumentView`. */
export class OpenViewer {
  /** Null once the viewer is closed. */
  current: DocumentViewOperations | null = null;
  hasLoaded = false;
  readonly password: ObservableValue<string | undefined>;
  private stopLoading?: () => void;

  constructor(password?: string) {
    this.password = new ObservableValue(password);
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
