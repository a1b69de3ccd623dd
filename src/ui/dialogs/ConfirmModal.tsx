/*
 * Asks the user to confirm something, optionally with a checkbox, and tells the caller the
 * outcome. `ConfirmModalRef` gives other code `show` and `close`, while `useDialogOptions` holds
 * the visibility and the options. A dialog ends with a yes, a no, or unanswered. The `unanswered`
 * ref keeps the callback for the last case, and each path clears or replaces it so that it doesn't
 * fire for a dialog that is already settled.
 */
import { useCallback, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { type ConfirmHandle, ConfirmModalRef } from '@/services/dialogs/confirmModalService';
import { getState } from '@/services/storeAccess';
import { getIsConnectInternet } from '@/state/app/appSelectors';
import { Button, type ButtonProps } from '../components/Button';
import { CheckBox } from '../components/CheckBox';
import { ContainerModal } from '../components/ContainerModal';
import { Modal } from '../components/Modal';
import { Text } from '../components/Text';
import { Icon } from '../icons/Icon';
import { Colors } from '../theme/colors';
import { FONTS } from '../theme/fonts';
import { useDialogOptions } from './useDialogOptions';

/**
 * Derived from the parameter of `show`, so that both stay in step. Partial, because the defaults
 * don't make up a full request.
 */
type Options = Partial<Parameters<ConfirmHandle['show']>[0]>;

const secondary: ButtonProps = { type: 'secondary' };
const defaults: Options = { labelButtonYes: 'Ok', buttonNoProps: secondary };

/** Delays the decline action until the dialog has closed. */
const DECLINE_DELAY = 300;

/** A title that includes a long name would push the buttons out of a small window. */
const MAX_TITLE_LINES = 5;

interface QuestionProps {
  options: Options;
  isTicked: boolean;
  onTick: (isTicked: boolean) => void;
}

/**
 * An image takes precedence over an icon. `renderContent` replaces the content text, unless it
 * returns null or undefined. The tick is owned by `ConfirmModal`, which passes it to the actions.
 */
const Question = ({ options, isTicked, onTick }: QuestionProps) => (
  <>
    {options.image ? (
      <Image source={options.image} resizeMode="contain" style={[styles.imageWrapper, styles.image]} />
    ) : (
      !!options.iconName && (
        <View style={styles.imageWrapper}>
          <Icon size={56} {...options.iconProps} name={options.iconName} />
        </View>
      )
    )}
    {!!options.title && (
      <Text type="h4" center accessibilityRole="header" numberOfLines={MAX_TITLE_LINES} style={styles.title}>
        {options.title}
      </Text>
    )}
    <View style={styles.content}>
      {options.renderContent?.() ?? (
        <Text center gray>
          {options.content}
        </Text>
      )}
    </View>
    {options.checkBox && (
      <CheckBox
        value={isTicked}
        onChange={onTick}
        label={options.contentCheckbox}
        checkBoxSize={20}
        iconSize={20}
        style={styles.checkBox}
      />
    )}
  </>
);

/** Renders the dialogs of `ConfirmModalService`. */
export function ConfirmModal() {
  const { isVisible, options, show, hide, runAction, reset } = useDialogOptions(defaults);
  const [isTicked, setIsTicked] = useState(false);
  // A ref rather than state, so that the cleanup on unmount reads the latest callback, and
  // changing it doesn't render again.
  const unanswered = useRef<() => void>(undefined);

  const close = useCallback(() => {
    hide();
    options.onClose?.();
  }, [hide, options]);

  // Used by the backdrop and by the service. The callback is cleared before it is called, so it
  // can't run twice, and it is called after closing, so a dialog that it opens isn't hidden again.
  const closeUnanswered = useCallback(() => {
    const fail = unanswered.current;
    unanswered.current = undefined;
    close();
    fail?.();
  }, [close]);

  useImperativeHandle(
    ConfirmModalRef,
    () => ({
      show: (given) => {
        // The caller learns from `false` that nothing was shown. A dialog that is already open
        // stays untouched.
        if (!getIsConnectInternet(getState())) return false;
        // A new dialog replaces an open one, whose caller still waits for an answer and has to be
        // told first.
        unanswered.current?.();
        unanswered.current = given.onUnanswered;
        // `hidden` doesn't run when one dialog directly replaces another, so the old tick would
        // carry over.
        setIsTicked(false);
        show(given, true);
        return true;
      },
      close: closeUnanswered,
    }),
    [show, closeUnanswered],
  );

  // A sign-out removes the dialog, whose caller would wait for ever.
  useEffect(() => () => unanswered.current?.(), []);

  // Clears the callback first, because `onPressYes` may open another dialog, and `show` would then
  // report this one as unanswered. In that case `isSameDialog` is false and `hide` is skipped, as
  // it would close the new dialog. `onClose` still comes from the confirmed dialog's options.
  const confirm = () => {
    unanswered.current = undefined;
    const isSameDialog = runAction(() => options.onPressYes?.(isTicked));
    if (isSameDialog) close();
    else options.onClose?.();
  };

  // Here `onClose` runs before the action, the reverse of `confirm`. The timer uses the options
  // and the tick from the moment of the press, so the reset in `hidden` doesn't change what
  // `onPressNo` receives.
  const decline = () => {
    unanswered.current = undefined;
    close();
    setTimeout(() => options.onPressNo?.(isTicked), DECLINE_DELAY);
  };

  const hidden = () => {
    reset();
    setIsTicked(false);
  };

  // The backdrop closes the dialog only if `enableBackDrop` is set. `customAllContent` replaces
  // the question but not the buttons, and the decline button needs a `labelButtonNo`.
  return (
    <Modal
      isVisible={isVisible}
      fullscreen
      onBackdropPress={options.enableBackDrop ? closeUnanswered : undefined}
      onModalHide={hidden}
      accessibilityLabel={options.title || options.content}
    >
      <ContainerModal>
        {options.customAllContent?.() ?? <Question options={options} isTicked={isTicked} onTick={setIsTicked} />}
        <Button
          {...options.buttonYesProps}
          label={options.labelButtonYes}
          onPress={confirm}
          style={[styles.confirm, options.buttonYesProps?.style]}
        />
        {!!options.labelButtonNo && (
          <Button
            {...options.buttonNoProps}
            label={options.labelButtonNo}
            onPress={decline}
            style={[styles.decline, options.buttonNoProps?.style]}
          />
        )}
      </ContainerModal>
    </Modal>
  );
}

/**
 * `title` overrides the font size of the `h4` type, since `Text` applies the passed style last.
 */
const styles = StyleSheet.create({
  imageWrapper: { alignSelf: 'center', marginBottom: 24 },
  image: { width: '100%', height: 88 },
  title: { fontSize: FONTS.SIZE.body1, lineHeight: 24 },
  content: { marginTop: 8 },
  checkBox: { marginTop: 24, padding: 12, backgroundColor: Colors.SECONDARY_OPACITY(0.7) },
  confirm: { marginTop: 24 },
  decline: { marginTop: 16 },
});
