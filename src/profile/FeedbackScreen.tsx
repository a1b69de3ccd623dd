/*
 * Shows the feedback form as a full screen, with the send and cancel buttons fixed below the
 * scrolling content. The header's back button and the cancel button share one way out, which
 * cancels uploads before navigating. Sending passes plain `goBack` to `sendFeedback` instead, so
 * this screen doesn't cancel anything on that path.
 */
import { useTranslation } from 'react-i18next';
import { KeyboardAvoidingView, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIOS } from '@/platform/platformInfo';
import { useGoBack } from '@/state/navigation/useScreenKey';
import { cancelUploadFeedbackFileToServer } from '@/state/profile/feedbackTriggers';
import { useAppDispatch } from '@/state/storeHooks';
import { Button } from '@/ui/components/Button';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { Colors } from '@/ui/theme/colors';
import { FeedbackMain } from './FeedbackMain';
import { useControlFeedback } from './useControlFeedback';

export function Feedback() {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const form = useControlFeedback();
  const goBack = useGoBack();
  // Added to the buttons' padding to keep them clear of the system's bar at the bottom edge.
  const { bottom } = useSafeAreaInsets();
  const leave = () => {
    dispatch(cancelUploadFeedbackFileToServer());
    goBack();
  };

  // The buttons are outside the scroll view but inside the keyboard-avoiding view, so on iOS they
  // move up with the keyboard. Without a `behavior`, the view makes no adjustment on other
  // platforms. `keyboardShouldPersistTaps` lets a tap on a face work at once while the keyboard is
  // open, instead of only closing it.
  return (
    <View style={styles.page}>
      <TavixHeader title={t('feedbackScreen.header')} onPressIconLeft={leave} />
      <KeyboardAvoidingView behavior={isIOS ? 'padding' : undefined} style={styles.body}>
        <ScrollView bounces={false} keyboardShouldPersistTaps="handled">
          <FeedbackMain {...form} />
        </ScrollView>
        <View style={[styles.buttons, { paddingBottom: bottom + 16 }]}>
          <Button
            label={t('feedbackScreen.btnSendFeedback')}
            disabled={!form.enableButton}
            onPress={() => form.sendFeedback(goBack)}
          />
          <Button type="secondary" label={t('feedbackScreen.btnCancel')} onPress={leave} />
        </View>
      </KeyboardAvoidingView>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.WHITE },
  body: { flex: 1 },
  buttons: { gap: 12, paddingHorizontal: 24, paddingTop: 12 },
});
