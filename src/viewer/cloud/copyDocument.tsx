import { fetchCloudDocument } from '@/cloud/fetchCloudDocument';
import { useObservable } from '@/platform/observableValue';
import { ToastService } from '@/services/dialogs/toastService';
import { getNameWithoutTypeFile } from '@/services/fileNames';
import { startLoading } from '@/services/requests/loading';
import { setLoadingApp } from '@/state/app/appSlice';
import { DocService } from '@/state/document/documentEnums';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { MakeACopyOption, ModalSelectMakeACopy } from '@/transfer/ModalSelectMakeACopy';
import { openedDocument } from '../openedDocument';
import type { ViewerDialog, ViewerSession } from '../ViewerSession';
import { saveFile } from './saveFile';

async function copyTo(session: ViewerSession, service: MakeACopyOption) {
  const document = openedDocument();
  if (service === MakeACopyOption.Tavix) {
    NavigationService.navigate(RouteName.MAKE_A_COPY, { document });
    return;
  }
  const file = await saveFile(session, document);
  if (!file) {
    ToastService.error({ msg: 'Something went wrong. Please try again!' });
    return;
  }
  // The viewer saves every type of document as a PDF.
  const name = `${getNameWithoutTypeFile(document.name)}.pdf`;
  NavigationService.navigate(RouteName.MAKE_A_COPY_TO_3RD, { path: file.uri, service, name, mimeType: file.type });
}

const CopyTarget: ViewerDialog = ({ session, onClosed }) => (
  <ModalSelectMakeACopy
    service={openedDocument().service}
    target={useObservable(session.copyTarget)}
    onChangeTarget={session.copyTarget.set}
    onChosen={(target) => void copyTo(session, target)}
    onClosed={onClosed}
  />
);

/** Checks first that a file in Dropbox still exists. A deleted one can't be copied. */
export async function chooseCopyTarget(session: ViewerSession) {
  const document = openedDocument();
  if (document.service === DocService.DROPBOX) {
    const stopLoading = startLoading(setLoadingApp);
    const options = { displayPickerAlert: true, downloadFail: stopLoading };
    const file = await fetchCloudDocument(document, options).finally(stopLoading);
    if (!file) return;
  }
  session.dialog.set(CopyTarget);
}
