/*
 * Puts the sign-in panel into a modal sheet that its parent controls through a ref instead of
 * props. Opening it notes whether the request came from the share extension, and the panel
 * receives that flag. The handle, the backdrop and the close button hide it, and so does an access
 * token arriving in the store.
 */
import { type Ref, useEffect, useImperativeHandle, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { getAccessToken } from '@/state/authentication/authenticationSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { Modal } from '@/ui/components/Modal';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { ScrollPage } from '@/ui/components/ScrollPage';
import { useToastsAtTop } from '@/ui/dialogs/useToastsAtTop';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import { ComponentSignIn } from './ComponentSignIn';

export interface ModalAuthenHandle {
  open(fromShareExtension?: boolean): void;
  close(): void;
}

/** Sign-in sheet over a document that is open without an account. */
export function ModalAuthen({ ref }: { ref?: Ref<ModalAuthenHandle> }) {
  const { height } = useWindowDimensions();
  const accessToken = useAppSelector(getAccessToken);
  const [isVisible, setIsVisible] = useState(false);
  const [fromShareExtension, setFromShareExtension] = useState(false);
  const close = () => setIsVisible(false);
  useToastsAtTop(isVisible);

  useImperativeHandle(ref, () => ({
    // The flag is set at each opening, to false if it is left out, so that the value of an earlier
    // opening can't linger.
    open: (isShared = false) => {
      setFromShareExtension(isShared);
      setIsVisible(true);
    },
    close,
  }));

  // Runs only when the token changes: a sign-in closes the sheet, but a sheet opened while a token
  // is already there stays open.
  useEffect(() => {
    if (accessToken) setIsVisible(false);
  }, [accessToken]);

  return (
    <Modal
      isVisible={isVisible}
      fullscreen
      style={styles.modal}
      animation={{ animationIn: 'slideInUp', animationOut: 'slideOutDown' }}
      onBackdropPress={close}
      accessibilityLabel="Sign in"
    >
      <View style={[styles.sheet, { minHeight: height * (isTablet() ? 0.65 : 0.8) }]}>
        <ScaleTouchable accessibilityLabel="Close" style={styles.close} onPress={close}>
          <Icon name="basic-close" />
        </ScaleTouchable>
        <ScrollPage>
          <ComponentSignIn modalAuth fromShareExtension={fromShareExtension} />
        </ScrollPage>
      </View>
    </Modal>
  );
}

/**
 * The close button comes before the scrolling page in the tree, so without its zIndex the page
 * would lie on top and take its touches.
 */
const styles = StyleSheet.create({
  modal: { justifyContent: 'flex-end' },
  sheet: {
    maxHeight: '90%',
    backgroundColor: Colors.WHITE,
    borderTopLeftRadius: 16,
    borderTopRightRadius: 16,
    paddingTop: 24,
  },
  close: { position: 'absolute', top: 24, right: 24, zIndex: 1 },
});
