/*
 * Shows a card that blocks the app while a flag in the Redux store is set. The imperative handle
 * holds no state of its own: `show` and `hide` dispatch the flag, and the selector then renders
 * the card again. The text contains a link to the support page, which leaves the card open.
 */
import { useImperativeHandle } from 'react';
import { openExternalLink } from '@/platform/externalLinks';
import { CONTACT_SUPPORT } from '@/platform/settings/externalPages';
import { ModalInternalErrorServiceRef } from '@/services/dialogs/modalInternalErrorService';
import { getShowInternalErrorState } from '@/state/app/appSelectors';
import { setShowInternalError } from '@/state/app/appSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { NoticeCard } from './NoticeCard';

/** Shown until the session can be verified again. */
export function ModalInternalError() {
  const dispatch = useAppDispatch();
  const isShown = useAppSelector(getShowInternalErrorState);
  // Both methods go through the store, so calling `show` twice has the same result as calling it
  // once, and the flag outlives a remount of this component.
  useImperativeHandle(ModalInternalErrorServiceRef, () => ({
    show: () => dispatch(setShowInternalError(true)),
    hide: () => dispatch(setShowInternalError(false)),
  }));

  return (
    <NoticeCard
      isVisible={isShown}
      image={ImageAssets.INTERNAL_ERROR}
      imageStyle={{ width: 124, height: 124 }}
      title="Internal Server Error"
      text={
        <Text gray>
          {'We are working on fixing the problem.\nPlease try again later or '}
          <Text type="body2_medium" color={Colors.PRIMARY} underline onPress={() => openExternalLink(CONTACT_SUPPORT)}>
            contact us
          </Text>
          .
        </Text>
      }
    />
  );
}
