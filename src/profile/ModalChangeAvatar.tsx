/*
 * Offers to upload a profile picture or, if the user has one, to replace or remove it. The parent
 * opens the sheet through `ref` and supplies the picker. Whether there is a picture is read from
 * the current user's `avatarRemoteId` in the store, so the choices follow the store.
 */
import { type Ref, useImperativeHandle, useRef } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { removeAvatar } from '@/state/profile/profileSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { BottomSheet, type BottomSheetHandle } from '@/ui/components/BottomSheet';
import { SectionItem } from './SectionItem';

interface Props {
  ref: Ref<BottomSheetHandle>;
  openPicker: () => void;
}

export function ModalChangeAvatar({ ref, openPicker }: Props) {
  const dispatch = useAppDispatch();
  const { avatarRemoteId } = useAppSelector(getCurrentUser);
  const { bottom } = useSafeAreaInsets();
  const sheet = useRef<BottomSheetHandle>(null);
  // Passes `next` on to the inner sheet. The upload entry relies on this to hand over `openPicker`
  // instead of calling it itself.
  const close: BottomSheetHandle['close'] = (next) => sheet.current?.close(next);
  // Looks up the inner sheet at the time of each call, so a call without a mounted sheet does
  // nothing.
  useImperativeHandle(ref, () => ({ open: () => sheet.current?.open(), close }));

  return (
    <BottomSheet ref={sheet} accessibilityLabel="Change picture">
      <View style={{ paddingBottom: bottom + 16 }}>
        <SectionItem
          iconLeft="basic-image"
          text={avatarRemoteId ? 'Upload another photo' : 'Upload photo'}
          onPress={() => close(openPicker)}
        />
        {!!avatarRemoteId && (
          <SectionItem
            iconLeft="basic-trash"
            text="Remove this photo"
            onPress={() => {
              // The removal needs no other window, so it is dispatched right away rather than
              // passed to `close`.
              close();
              dispatch(removeAvatar());
            }}
          />
        )}
      </View>
    </BottomSheet>
  );
}
