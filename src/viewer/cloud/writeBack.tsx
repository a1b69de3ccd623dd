import { AlertModalSyncFail } from '@/cloud/AlertModalSyncFail';
import { cloudTexts } from '@/cloud/cloudTexts';
import { restoreAccess } from '@/cloud/driveAccess';
import { type DriveWriteError, writeToDrive } from '@/cloud/writeToDrive';
import type { CloudProvider } from '@/services/cloudTokens';
import { AlertService } from '@/services/dialogs/alertService';
import { ToastService } from '@/services/dialogs/toastService';
import type { DocumentDetail } from '@/state/document/documentState';
import { NavigationService } from '@/state/navigation/navigationService';
import { Loading } from '@/ui/components/Loading';
import { ImageAssets } from '@/ui/images/imageAssets';
import { openedDocument } from '../openedDocument';
import type { ViewerDialog, ViewerSession } from '../ViewerSession';
import { isInFront, offerNewerVersion } from './newerVersion';
import { saveFile } from './saveFile';

export const Syncing: ViewerDialog = () => <Loading useModalWrapper message="Syncing" />;

function showMissingPermission(service: CloudProvider) {
  const { name } = cloudTexts[service];
  AlertService.show({
    image: ImageAssets.TOAST_ERROR,
    title: 'Oops!\nSomething went wrong',
    content: `You do not have permission to edit this file on ${name}.\nPlease contact the owner of this ${name} document and ask them to give you permission to edit this file.`,
    labelButtonNo: 'Got it',
  });
}

function showMissingFile(session: ViewerSession, document: DocumentDetail) {
  const { name } = document;
  AlertService.show({
    contentCustom: () => <AlertModalSyncFail service={document.service as CloudProvider} name={name} />,
    labelButtonNo: 'Confirm',
    isDisableBackdrop: true,
    onPressNo() {
      if (isInFront(session, document)) NavigationService.goBack();
    },
  });
}

async function handle(session: ViewerSession, document: DocumentDetail, problem: DriveWriteError) {
  if (problem === 'denied') showMissingPermission(document.service as CloudProvider);
  else if (problem === 'missing') showMissingFile(session, document);
  else if (problem === 'newer') await offerNewerVersion(session, document);
  else if (problem === 'failed') ToastService.error({ msg: 'Something went wrong. Please try again!' });
  else if ((await restoreAccess(document, problem)) === 'given') await writeBack(session);
}

/** Overwrites the file in the drive with the open document and its annotations. */
export async function writeBack(session: ViewerSession) {
  const document = openedDocument();
  session.dialog.set(Syncing);
  const outcome = await writeToDrive(document, () => saveFile(session, document));
  session.dialog.set(undefined);
  if (!isInFront(session, document)) return;
  if (typeof outcome === 'string') await handle(session, document, outcome);
  // Dropbox shows its own notification.
  else if (document.service === 'google') {
    ToastService.success({ msg: 'Your file has been synced to Google Drive' });
  }
}
