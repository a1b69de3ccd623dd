import { cloudTexts } from '@/cloud/cloudTexts';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import type { CloudProvider } from '@/services/rest/cloudTokens';
import { getState } from '@/services/storeAccess';
import type { DocumentDetail } from '@/state/document/documentState';
import { ImageAssets } from '@/ui/images/imageAssets';
import { reopenDocument } from '../collaboration/reopen';
import type { OpenViewer } from '../session/OpenViewer';
import { openedDocument } from '../session/openedDocument';

/** False if the user has left the document or opened another one. Then don't prompt or navigate. */
export const isInFront = (viewer: OpenViewer, { _id }: DocumentDetail) =>
  !!viewer.current && getState().document.isOpenViewer && !!_id && openedDocument()._id === _id;

/**
 * Called if the file in the drive was changed elsewhere. Annotations are stored on the server, so they survive the
 * reload.
 */
export async function offerNewerVersion(viewer: OpenViewer, document: DocumentDetail) {
  const { name } = cloudTexts[document.service as CloudProvider];
  const isWanted = await ConfirmModalService.isConfirmed({
    image: ImageAssets.TOAST_WARNING,
    title: `Newer version in ${name}`,
    content: `"${document.name}" has been changed in ${name} since you opened it. Load the new version? Everything drawn here comes along.`,
    labelButtonYes: 'Load',
    labelButtonNo: 'Not now',
  });
  if (isWanted && isInFront(viewer, document)) void reopenDocument(viewer);
}
