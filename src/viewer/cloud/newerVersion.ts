import { cloudTexts } from '@/cloud/cloudTexts';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import type { CloudProvider } from '@/services/rest/cloudTokens';
import { getState } from '@/services/storeAccess';
import { ImageAssets } from '@/ui/images/imageAssets';
import { reopenDocument } from '../collaboration/reopen';
import type { OpenViewer } from '../session/OpenViewer';
import { canAutoSync } from './cloudRules';

/** False if the user has left the document or opened another screen. Problems that can wait are shown later. */
export const isInFront = ({ current }: OpenViewer) => !!current && getState().document.isOpenViewer;

/**
 * Called if the file in the drive was changed elsewhere. That can also be the user's own sync on another device:
 * Dropbox doesn't say who wrote a version. Annotations are stored on the server, so they survive the reload.
 */
export async function offerNewerVersion(viewer: OpenViewer) {
  const { document } = viewer;
  const { name } = cloudTexts[document.service as CloudProvider];
  const nextStep = canAutoSync(document) ? '' : ' Then sync again.';
  const isWanted = await ConfirmModalService.isConfirmed({
    image: ImageAssets.TOAST_WARNING,
    title: `Newer version in ${name}`,
    content: `"${document.name}" has been changed in ${name} since you opened it here, maybe by you on another device. Load the new version? Everything drawn here comes along.${nextStep}`,
    labelButtonYes: 'Load',
    labelButtonNo: 'Not now',
  });
  if (isWanted && viewer.current) void reopenDocument(viewer);
}
