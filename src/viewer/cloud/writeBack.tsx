import { AlertModalSyncFail } from '@/cloud/AlertModalSyncFail';
import { cloudTexts } from '@/cloud/cloudTexts';
import { DropboxService } from '@/cloud/dropboxService';
import { GoogleService } from '@/cloud/googleService';
import type { CloudProvider } from '@/services/cloudTokens';
import { AlertService } from '@/services/dialogs/alertService';
import { ToastService } from '@/services/dialogs/toastService';
import type { ExtractedError } from '@/services/extractError';
import { getState } from '@/services/storeAccess';
import { NavigationService } from '@/state/navigation/navigationService';
import { Loading } from '@/ui/components/Loading';
import { ImageAssets } from '@/ui/images/imageAssets';
import { openedDocument, type ViewerDialog, type ViewerSession } from '../ViewerSession';
import { saveFile } from './savedFile';

const Syncing: ViewerDialog = () => <Loading useModalWrapper message="Syncing" />;

function tellRefusal(service: CloudProvider, { code }: ExtractedError) {
  const { name } = cloudTexts[service];
  if (code === '403') {
    AlertService.show({
      image: ImageAssets.TOAST_ERROR,
      title: 'Oops!\nSomething went wrong',
      content: `You do not have permission to edit this file on ${name}.\nPlease contact the owner of this ${name} document and ask them to give you permission to edit this file.`,
      labelButtonNo: 'Got it',
    });
    return;
  }
  AlertService.show({
    contentCustom: () => <AlertModalSyncFail service={service} />,
    labelButtonNo: 'Confirm',
    isDisableBackdrop: true,
    onPressNo: NavigationService.goBack,
  });
}

/** Writes the document, with everything drawn in it, over its file in the drive. */
export async function writeBack(session: ViewerSession) {
  const document = openedDocument();
  const service = document.service as CloudProvider;
  session.dialog.set(Syncing);
  const end = () => session.dialog.set(undefined);
  const fail = (error: ExtractedError) => {
    end();
    tellRefusal(service, error);
  };

  const file = await saveFile(session, document);
  if (!file) {
    end();
    ToastService.error({ msg: 'Something went wrong. Please try again!' });
  } else if (service === 'dropbox') {
    await DropboxService.syncDocumentWithDropbox(file, document.remoteId ?? '', end, fail);
  } else {
    const { googleAccessToken } = getState().authentication;
    const succeed = () => {
      end();
      ToastService.success({ msg: 'Your file has been synced to Google Drive' });
    };
    await GoogleService.syncDocumentWithDrive(
      { file, fileId: document.remoteId ?? '', googleAccessToken },
      succeed,
      fail,
    );
  }
}
