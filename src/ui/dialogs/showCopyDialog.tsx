/*
 * Offers a text for copying and asks again after a failed copy, until the user succeeds or
 * discards it.
 */
import { copyText } from '@/platform/clipboard';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { ToastService } from '@/services/dialogs/toastService';
import { Text } from '../components/Text';

/** Lets the user copy text that can't be saved in the document any more. */
export function showCopyDialog(text: string) {
  const copy = async () => {
    if (await copyText(text)) {
      ToastService.success({ msg: 'Text copied!' });
      return;
    }
    ToastService.error({ msg: 'The text could not be copied' });
    // Pressing the button closes the dialog whether or not copying works, so without a new one the
    // text would be gone.
    showCopyDialog(text);
  };
  void ConfirmModalService.show({
    title: 'Your text could not be saved',
    renderContent: () => (
      <Text center gray numberOfLines={8}>
        {text}
      </Text>
    ),
    labelButtonYes: 'Copy text',
    onPressYes: () => void copy(),
    labelButtonNo: 'Discard',
    mustBeAnswered: true,
  });
}
