/*
 * Offers the feedback form in a sheet over the document viewer, opened and closed through the
 * shared `ModalFeedbackRef`. The outer component decides from the store whether the sheet is
 * mounted; the inner one owns the form. Closing with the button or after sending goes through
 * `hide`, which marks the form for clearing. The clearing itself waits until the sheet reports
 * that it has closed.
 */
import { BottomSheetScrollView } from '@gorhom/bottom-sheet';
import { useImperativeHandle, useRef } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { ModalFeedbackRef } from '@/services/dialogs/modalFeedbackService';
import { getCurrentScreenState } from '@/state/app/appSelectors';
import { RouteName } from '@/state/navigation/routeName';
import { cancelUploadFeedbackFileToServer } from '@/state/profile/feedbackTriggers';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { BottomSheet, type BottomSheetHandle } from '@/ui/components/BottomSheet';
import { Button } from '@/ui/components/Button';
import { useTabletCardWidth } from '@/ui/components/ContainerModal';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { Colors } from '@/ui/theme/colors';
import { statusBarHeight } from '@/ui/theme/metrics';
import { FeedbackMain } from './FeedbackMain';
import { useControlFeedback } from './useControlFeedback';

/**
 * Upper limit for the card. Lower windows get 80% of their height, less the status bar.
 */
const ModalHeightStandard = 600;

/** Sheets are at the bottom of the window. On tablets, the sheet is made higher to centre the card in the window. */
function useHeights() {
  const { height } = useWindowDimensions();
  // With a window height of 1000 and a status bar of 24, the card is 600 high, the smaller of 776
  // and 600. A tablet's sheet is then 500 + 300 - 24 = 776 high, with the card at its top and
  // nothing visible below.
  const card = Math.min(height * 0.8 - statusBarHeight, ModalHeightStandard);
  return { card, sheet: isTablet() ? height / 2 + card / 2 - statusBarHeight : card };
}

function FeedbackSheet() {
  const dispatch = useAppDispatch();
  const form = useControlFeedback();
  const sheet = useRef<BottomSheetHandle>(null);
  // A ref, because `empty` must read the latest value when the sheet has closed, and a change
  // needs no render.
  const isToEmpty = useRef(false);
  const heights = useHeights();
  const tabletWidth = useTabletCardWidth();
  // The flag must be set before closing, since `empty` reads it from `onClosed`.
  const hide = () => {
    isToEmpty.current = true;
    sheet.current?.close();
  };
  useImperativeHandle(ModalFeedbackRef, () => ({ show: () => sheet.current?.open(), hide }));

  /** Clears the form, unless the user has only dragged the sheet down. */
  const empty = () => {
    // After a drag the flag is still false, so the input is there again at the next `show`.
    if (!isToEmpty.current) return;
    // Reset at once, or the next drag would clear the form too.
    isToEmpty.current = false;
    dispatch(cancelUploadFeedbackFileToServer());
    form.resetValue();
  };

  // The sheet's own scrolling is off because the content brings a `BottomSheetScrollView`, which
  // keeps the header and the send button in place. Tablets have no handle or drag gesture.
  return (
    <BottomSheet
      ref={sheet}
      accessibilityLabel="Share feedback"
      modalHeight={heights.sheet}
      withHandle={!isTablet()}
      panGestureEnabled={!isTablet()}
      closeOnOverlayTap={false}
      modalStyle={isTablet() && styles.clear}
      scrolls={false}
      onClosed={empty}
    >
      <View style={isTablet() ? [styles.card, { width: tabletWidth, height: heights.card }] : styles.fill}>
        <TavixHeader
          title="Share feedback"
          titleType="body1_medium"
          titleCenter
          enableGoBack={false}
          enableSafeArea={false}
          iconRight="basic-close"
          iconRightLabel="Close"
          iconRightProps={{ color: Colors.NEUTRAL_60 }}
          onPressIconRight={hide}
        />
        <BottomSheetScrollView bounces={false} keyboardShouldPersistTaps="handled" style={styles.fill}>
          <FeedbackMain {...form} />
        </BottomSheetScrollView>
        {form.selectedEmotion && (
          <Button
            label="Send feedback"
            disabled={!form.enableButton}
            onPress={() => form.sendFeedback(hide)}
            style={styles.send}
          />
        )}
      </View>
    </BottomSheet>
  );
}

/**
 * Typed as strings so that `includes` accepts any screen name from the store.
 */
const SCREENS_OF_VIEWER: string[] = [RouteName.VIEWER, RouteName.DOCUMENT_LOADING];

/** Keeps the form's input as long as a viewer is open, even below other screens or while it reloads its document. */
export function ModalFeedback() {
  const isInFront = SCREENS_OF_VIEWER.includes(useAppSelector(getCurrentScreenState));
  // Read into a variable of its own, because a hook placed after `||` would be skipped on some
  // renders. When both conditions are false, the sheet unmounts.
  const isBelow = useAppSelector(({ document }) => Object.keys(document.viewerDocuments).length > 0);
  return (isInFront || isBelow) && <FeedbackSheet />;
}

/**
 * On tablets the sheet itself is transparent, so only the white card shows.
 */
const styles = StyleSheet.create({
  clear: { backgroundColor: Colors.TRANSPARENT },
  card: { alignSelf: 'center', borderRadius: 8, overflow: 'hidden', backgroundColor: Colors.WHITE },
  fill: { flex: 1 },
  send: { marginHorizontal: 24, marginTop: 12, marginBottom: 24 },
});
