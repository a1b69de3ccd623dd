/*
 * Writes the open document back to its drive once, at the user's request, and deals with whatever
 * prevents it. The outcome of the write is either a problem, given as a string, or an object after
 * success. A problem goes to a handler that informs the user or tries to restore access, and only
 * restored access leads to another attempt.
 */
import { AlertModalSyncFail } from '@/cloud/AlertModalSyncFail';
import { cloudTexts } from '@/cloud/cloudTexts';
import { restoreAccess } from '@/cloud/driveAccess';
import { type DriveWriteError, writeToDrive } from '@/cloud/writeToDrive';
import { AlertService } from '@/services/dialogs/alertService';
import { ToastService } from '@/services/dialogs/toastService';
import type { CloudProvider } from '@/services/rest/cloudTokens';
import type { DocumentDetail } from '@/state/document/documentState';
import { NavigationService } from '@/state/navigation/navigationService';
import { Loading } from '@/ui/components/Loading';
import { ImageAssets } from '@/ui/images/imageAssets';
import type { OpenDialog } from '../session/OpenDialog';
import type { OpenViewer } from '../session/OpenViewer';
import { offerNewerVersion } from './newerVersion';
import { saveFile } from './saveFile';

/**
 * Also shown by the automatic sync while the user waits for it to finish, so both look the same.
 */
export const syncingDialog = () => <Loading useModalWrapper message="Syncing" />;

function showMissingPermission(service: CloudProvider) {
  const { name } = cloudTexts[service];
  AlertService.show({
    image: ImageAssets.TOAST_ERROR,
    title: 'Oops!\nSomething went wrong',
    content: `You do not have permission to edit this file on ${name}.\nPlease contact the owner of this ${name} document and ask them to give you permission to edit this file.`,
    labelButtonNo: 'Got it',
  });
}

function showMissingFile(viewer: OpenViewer, document: DocumentDetail) {
  const { name } = document;
  AlertService.show({
    contentCustom: () => <AlertModalSyncFail service={document.service as CloudProvider} name={name} />,
    labelButtonNo: 'Confirm',
    isDisableBackdrop: true,
    // Confirming leaves the viewer, as the drive no longer has a file that this document could be
    // written to.
    onPressNo: () => NavigationService.goBack(viewer.screen),
  });
}

/** Shows why the file wasn't written. Resolves to true if that is solved. */
async function solveProblem(viewer: OpenViewer, document: DocumentDetail, problem: DriveWriteError) {
  // The problems named here end the attempt once the user has been told. Any other one is about
  // access, which can be restored without leaving the document.
  if (problem === 'denied') showMissingPermission(document.service as CloudProvider);
  else if (problem === 'missing') showMissingFile(viewer, document);
  else if (problem === 'newer') await offerNewerVersion(viewer);
  else if (problem === 'failed') ToastService.error({ msg: 'Something went wrong. Please try again!' });
  else return (await restoreAccess(document, problem)) === 'given';
  // This holds for 'newer' too, even if the user chose to load that version: the old content must
  // not be written over it afterwards.
  return false;
}

/** Overwrites the file in the drive with the open document and its annotations. */
export async function writeBack(viewer: OpenViewer, dialog: OpenDialog) {
  const { document } = viewer;
  dialog.set(syncingDialog);
  // The file is passed as a function, so `writeToDrive` decides when the viewer saves.
  const outcome = await writeToDrive(document, () => saveFile(viewer, document));
  // Cleared before anything else is shown, and before the check below, so that the dialog also
  // goes away when the user has left the document meanwhile.
  dialog.set(undefined);
  if (!viewer.current) return;
  if (typeof outcome === 'string') {
    // Starts over with a new save, so changes made while access was being restored are included.
    // It repeats only as long as access is given each time.
    if (await solveProblem(viewer, document, outcome)) await writeBack(viewer, dialog);
    // Dropbox shows its own notification.
  } else if (document.service === 'google') {
    ToastService.success({ msg: 'Your file has been synced to Google Drive' });
  }
}
