/*
 * Chooses the toolbars and hidden buttons from the user's role, sign-in and the document's
 * storage, and explains a limited role when the info button is pressed. A role counts as limited
 * if `explanations` has a text for it, so a new entry there changes the toolbars as well as the
 * message.
 */
import { useMemo } from 'react';
import { AlertService } from '@/services/dialogs/alertService';
import { isPdfFile } from '@/services/texts/fileNames';
import { getAccessToken } from '@/state/authentication/authenticationSelectors';
import { DocService, RoleOfDocument } from '@/state/document/documentEnums';
import type { DocumentDetail } from '@/state/document/documentState';
import { useAppSelector } from '@/state/storeHooks';
import { ImageAssets } from '@/ui/images/imageAssets';
import { canBookmark } from '@/xfdf/viewerPermissions';
import type { CreateViewerFeature } from '../session/viewerFeature';
import { hiddenButtons, viewerToolbars } from './viewerToolbars';

const explanations: Partial<Record<string, string>> = {
  [RoleOfDocument.SPECTATOR]: 'You can only view this document. To make changes, ask the owner for edit access.',
  [RoleOfDocument.VIEWER]: 'You can only comment on this document. To make changes, ask the owner for edit access.',
};

/**
 * Roles may come in lower case, so they are converted to match the keys. Undefined for a role
 * without a text.
 */
const explanationFor = (roleOfDocument: string) => explanations[roleOfDocument.toUpperCase()];

function handlePressPermissionInfo(roleOfDocument: string) {
  const content = explanationFor(roleOfDocument);
  if (content) AlertService.show({ image: ImageAssets.TOAST_INFO, content, labelButtonNo: 'Got it' });
}

/** Returns the toolbars for the user's role and the document's storage. */
export function useMyToolbar(roleOfDocument: string, { mimeType, service, shareSetting }: DocumentDetail) {
  const isSignedIn = !!useAppSelector(getAccessToken);
  const isShowInformation = !!explanationFor(roleOfDocument);
  const isBookmarking = canBookmark(roleOfDocument, shareSetting?.permission);

  // Keeps the same objects between renders until an input changes. The role and the share setting
  // enter only as two booleans, so a new role with the same results rebuilds nothing.
  return useMemo(() => {
    // All three conditions must hold: a signed-in user with a PDF from Dropbox isn't offered
    // editing.
    const isEditPDFOffered = isSignedIn && isPdfFile(mimeType) && service !== DocService.DROPBOX;
    return {
      myToolbar: viewerToolbars({ isViewingRole: isShowInformation, isEditPDFOffered, service }),
      disabledElements: hiddenButtons(isShowInformation, isBookmarking),
      isShowInformation,
    };
  }, [isSignedIn, mimeType, service, isShowInformation, isBookmarking]);
}

export const roleExplanation: CreateViewerFeature = ({ params }) => ({
  eventHandlers: {
    onAnnotationToolbarItemPress({ id }) {
      if (id === 'info') handlePressPermissionInfo(params.roleOfDocument);
    },
  },
});
