/*
 * Shows one alert at a time, with a message, a main button and optional extras. Other code opens
 * and closes it through `AlertModalProviderRef`, which this component fills while it is mounted.
 * `useDialogOptions` holds the visibility and the options; the button and the link run their
 * action through it before the alert closes.
 */
import { useImperativeHandle } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { AlertModalProviderRef, type AlertOptions } from '@/services/dialogs/alertService';
import { getState } from '@/services/storeAccess';
import { getIsConnectInternet } from '@/state/app/appSelectors';
import { Button } from '../components/Button';
import { ContainerModal } from '../components/ContainerModal';
import { Modal } from '../components/Modal';
import { ScaleTouchable } from '../components/ScaleTouchable';
import { Text } from '../components/Text';
import { Icon } from '../icons/Icon';
import { Colors } from '../theme/colors';
import { useDialogOptions } from './useDialogOptions';

/**
 * The alert's single button uses the `No` options, so this is its default label.
 */
const defaults: AlertOptions = { labelButtonNo: 'Ok' };

/**
 * An image takes precedence over an icon. With neither, nothing is rendered, not even the margin.
 */
function AlertImage({ image, imageStyle, iconName, iconProps }: AlertOptions) {
  const size = StyleSheet.flatten(imageStyle);
  // An empty style object counts as no size and gets the default of 56 by 56. A style with at
  // least one key replaces that default entirely, so it should include the dimensions.
  const hasSize = !!size && Object.keys(size).length > 0;
  if (image) {
    return (
      <View style={styles.imageWrapper}>
        <Image source={image} resizeMode="contain" style={hasSize ? imageStyle : styles.image} />
      </View>
    );
  }
  if (!iconName) return null;
  return (
    <View style={styles.imageWrapper}>
      <Icon size={56} {...iconProps} name={iconName} />
    </View>
  );
}

interface MessageProps {
  options: AlertOptions;
  onPressLink: () => void;
}

/**
 * The underlined link is nested in the content's text so that it flows on in the same line. It
 * therefore needs `content` to appear.
 */
const Message = ({ options, onPressLink }: MessageProps) => (
  <>
    <AlertImage {...options} />
    {!!options.title && (
      <Text type="body1" bold center accessibilityRole="header">
        {options.title}
      </Text>
    )}
    {!!options.content && (
      <Text center gray style={styles.content}>
        {options.content}
        {!!options.textUnderline && (
          <Text underline color={Colors.BLUE} accessibilityRole="link" onPress={onPressLink}>
            {options.textUnderline}
          </Text>
        )}
      </Text>
    )}
  </>
);

/** Renders the alerts of `AlertService`. */
export function AlertModalProvider() {
  const { isVisible, options, show, hide, runAction, reset } = useDialogOptions(defaults);

  useImperativeHandle(
    AlertModalProviderRef,
    () => ({
      show: (given) => {
        // Without a connection the request is dropped silently: it isn't queued, and the caller
        // isn't told.
        if (getIsConnectInternet(getState())) show(given);
      },
      clear: hide,
    }),
    [show, hide],
  );

  // Shared by the button and the link. The action runs first, and the result of `runAction`
  // decides whether the alert is hidden afterwards. A missing action is fine and just closes the
  // alert.
  const runAndClose = (action?: () => void) => {
    if (runAction(() => action?.())) hide();
  };

  // The backdrop and the close icon hide the alert without running an action. `reset` waits for
  // `onModalHide`, so it doesn't interfere with the closing animation. If `contentCustom` returns
  // null or undefined, the standard message is shown; the button stays in both cases.
  return (
    <Modal
      isVisible={isVisible}
      fullscreen
      onBackdropPress={options.isDisableBackdrop ? undefined : hide}
      onModalHide={reset}
      accessibilityLabel={options.title || options.content}
    >
      <ContainerModal>
        {options.contentCustom?.() ?? (
          <Message options={options} onPressLink={() => runAndClose(options.onPressUnderLine)} />
        )}
        <Button
          {...options.buttonNoProps}
          label={options.labelButtonNo}
          onPress={() => runAndClose(options.onPressNo)}
          style={[styles.button, options.buttonNoProps?.style]}
        />
        {options.contentBottom?.()}
        {options.btnClose && (
          <ScaleTouchable onPress={hide} accessibilityLabel="Close" style={styles.close}>
            <Icon name="basic-close" />
          </ScaleTouchable>
        )}
      </ContainerModal>
    </Modal>
  );
}

const styles = StyleSheet.create({
  imageWrapper: { alignItems: 'center', marginBottom: 16 },
  image: { width: 56, height: 56 },
  content: { marginTop: 8 },
  button: { marginTop: 24 },
  close: { position: 'absolute', top: 24, right: 24 },
});
