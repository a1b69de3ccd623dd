/*
 * Lets the user choose where a copy of the open document goes, then opens the matching screen. A
 * Dropbox file is fetched before the choice is offered, and a failed fetch ends the flow there.
 * The chosen target decides what is handed on: the document itself for Tavix, or a freshly saved
 * PDF for another drive.
 */
import { fetchCloudDocument } from '@/cloud/fetchCloudDocument';
import type { ObservableValue } from '@/platform/basics/observableValue';
import { ToastService } from '@/services/dialogs/toastService';
import { startLoading } from '@/services/requests/loading';
import { getNameWithoutTypeFile } from '@/services/texts/fileNames';
import { setLoadingApp } from '@/state/app/appSlice';
import { DocService } from '@/state/document/documentEnums';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { MakeACopyOption, ModalSelectMakeACopy } from '@/transfer/ModalSelectMakeACopy';
import type { OpenDialog } from '../session/OpenDialog';
import type { OpenViewer } from '../session/OpenViewer';
import { saveFile } from './saveFile';

async function copyTo(viewer: OpenViewer, service: MakeACopyOption) {
  const { document } = viewer;
  if (service === MakeACopyOption.Tavix) {
    NavigationService.navigate(RouteName.MAKE_A_COPY, { document });
    return;
  }
  // Saving here puts the annotations into the copy. It yields undefined both when the viewer is
  // gone and when saving throws, so one check covers both.
  const file = await saveFile(viewer, document);
  if (!file) {
    ToastService.error({ msg: 'Something went wrong. Please try again!' });
    return;
  }
  // The viewer saves every type of document as a PDF.
  const name = `${getNameWithoutTypeFile(document.name)}.pdf`;
  NavigationService.navigate(RouteName.MAKE_A_COPY_TO_3RD, { path: file.uri, service, name, mimeType: file.type });
}

/** Checks first that a file in Dropbox still exists. A deleted one can't be copied. */
export async function chooseCopyTarget(
  viewer: OpenViewer,
  dialog: OpenDialog,
  target: ObservableValue<MakeACopyOption>,
) {
  const { document } = viewer;
  if (document.service === DocService.DROPBOX) {
    const stopLoading = startLoading(setLoadingApp);
    // Loading may be stopped twice, by `downloadFail` and again by `finally`. The latter also
    // covers success and a rejected fetch.
    const options = { displayPickerAlert: true, downloadFail: stopLoading };
    const file = await fetchCloudDocument(document, options).finally(stopLoading);
    if (!file) return;
  }
  dialog.set((onClosed) => (
    <ModalSelectMakeACopy
      service={document.service}
      target={target}
      onChosen={(chosen) => void copyTo(viewer, chosen)}
      onClosed={onClosed}
    />
  ));
}
