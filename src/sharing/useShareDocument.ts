/*
 * Decides what a press on the share button opens: the share sheet for a signed-in user, the
 * sign-in modal when the store has no user id. The component that calls the hook must attach both
 * returned refs to mounted overlays, because a press does nothing while the chosen ref is still
 * null.
 */
import { type RefObject, useRef } from 'react';
import type { ModalSignInForEnhancedFeatureHandle } from '@/session/ModalSignInForEnhancedFeature';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { getDocumentDetailState } from '@/state/document/documentSelectors';
import { useAppSelector } from '@/state/storeHooks';
import type { BottomSheetHandle } from '@/ui/components/BottomSheet';
import { mayShareByLink } from './sharingRules';
import { useShareView } from './useShareScreen';

/** What the viewer's share button opens, and whether the user may change the link's setting. */
export function useShareDocument() {
  const modalSignInForEnhancedFeature = useRef<ModalSignInForEnhancedFeatureHandle>(null);
  const modalShareController = useRef<BottomSheetHandle>(null);
  const userId = useAppSelector(getCurrentUserId);
  const { _id: documentId = '', isPersonal } = useAppSelector(getDocumentDetailState);
  const showShareSetting = mayShareByLink(useShareView(documentId, !isPersonal));
  const onSharePressed = () => {
    // The two handles differ in type, so both are narrowed to the `open` method they share.
    const sheet: RefObject<{ open: () => void } | null> = userId ? modalShareController : modalSignInForEnhancedFeature;
    sheet.current?.open();
  };
  return { modalSignInForEnhancedFeature, modalShareController, onSharePressed, showShareSetting };
}
