import GorhomSheet, {
  BottomSheetBackdrop,
  type BottomSheetBackdropProps,
  BottomSheetScrollView,
  BottomSheetView,
} from '@gorhom/bottom-sheet';
import {
  type ComponentProps,
  memo,
  type ReactNode,
  type Ref,
  useCallback,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import { type StyleProp, StyleSheet, useWindowDimensions, View, type ViewStyle } from 'react-native';
import { hasTransitions } from '@/platform/screen/screenTransitions';
import { Portal } from '../dialogs/PortalHost';
import { tapGuard } from '../dialogs/tapGuard';
import { useToastsAtTop } from '../dialogs/useToastsAtTop';
import { Colors } from '../theme/colors';
import { SheetPanel } from './SheetPanel';

export interface BottomSheetHandle {
  open(): void;
  /** `next` runs once the sheet has closed, so that it can open something else. */
  close(next?: () => void): void;
}

interface BottomSheetProps {
  ref?: Ref<BottomSheetHandle>;
  children?: ReactNode;
  withHandle?: boolean;
  closeOnOverlayTap?: boolean;
  panGestureEnabled?: boolean;
  /** Fixed height, as far as the window has room for it. By default, the sheet is as high as its content. */
  modalHeight?: number;
  /** Maximum height, as a fraction of the window's. */
  maxShare?: number;
  modalStyle?: StyleProp<ViewStyle>;
  /** Set to false if the content is one of the sheet library's lists, which scroll themselves. */
  scrolls?: boolean;
  scrollViewProps?: Omit<ComponentProps<typeof BottomSheetScrollView>, 'children'>;
  /** Return false to leave the Android Back key to other handlers. By default, the key closes the sheet. */
  onBackButtonPress?: () => boolean;
  onOpened?: () => void;
  /** Called however the sheet was closed. */
  onClosed?: () => void;
  accessibilityLabel?: string;
}

const HANDLE_HEIGHT = 32;
const withoutMovement = { duration: 0 };
/** Shorter than the library's, which takes 0.7 s on iOS, because the user waits for what comes after the sheet. */
const closingMovement = hasTransitions ? { duration: 200 } : withoutMovement;

const Handle = () => (
  <View style={styles.header}>
    <View style={styles.handle} />
  </View>
);

/** Does nothing when tapped, so screen readers skip it. */
const Backdrop = (props: BottomSheetBackdropProps & ComponentProps<typeof BottomSheetBackdrop>) => (
  <BottomSheetBackdrop
    appearsOnIndex={0}
    disappearsOnIndex={-1}
    opacity={0.7}
    pressBehavior="none"
    accessible={false}
    accessibilityRole={null}
    accessibilityLabel={null}
    accessibilityHint=""
    {...props}
    style={[props.style, styles.backdrop]}
  />
);

const ClosingBackdrop = (props: BottomSheetBackdropProps) => (
  <Backdrop {...props} pressBehavior="close" accessible accessibilityRole="button" accessibilityLabel="Close" />
);

/** As high as its content. Close it before navigating, because it would stay on top of the new screen. */
export const BottomSheet = memo(function BottomSheet({
  ref,
  children,
  withHandle = true,
  closeOnOverlayTap = true,
  panGestureEnabled = true,
  modalHeight: wantedHeight,
  maxShare = 0.9,
  modalStyle,
  scrolls = true,
  scrollViewProps,
  onBackButtonPress,
  onOpened,
  onClosed,
  accessibilityLabel,
}: BottomSheetProps) {
  const sheet = useRef<GorhomSheet>(null);
  /** True until the sheet is open. Until it has started to move, the sheet library ignores `close`. */
  const isWaiting = useRef(false);
  const afterClosing = useRef<() => void>(undefined);
  const [isDrawn, setIsDrawn] = useState(false);
  const [isLeaving, setIsLeaving] = useState(false);
  const maxHeight = useWindowDimensions().height * maxShare;
  const modalHeight = wantedHeight && Math.min(wantedHeight, maxHeight);
  useToastsAtTop(isDrawn);

  const open = useCallback(() => {
    tapGuard.blockSlowDoubleTap();
    if (!sheet.current) isWaiting.current = true;
    afterClosing.current = undefined;
    setIsDrawn(true);
    setIsLeaving(false);
    // The sheet may still be closing from the last time.
    sheet.current?.snapToIndex(0);
  }, []);
  const finish = useCallback(() => {
    isWaiting.current = false;
    setIsDrawn(false);
    onClosed?.();
    const next = afterClosing.current;
    afterClosing.current = undefined;
    next?.();
  }, [onClosed]);
  const close = useCallback(
    (next?: () => void) => {
      tapGuard.block();
      if (next) afterClosing.current = next;
      if (sheet.current && isWaiting.current) return finish();
      setIsLeaving(true);
      sheet.current?.close(closingMovement);
    },
    [finish],
  );
  useImperativeHandle(ref, () => ({ open, close }), [open, close]);

  const pressBack = () => {
    if (onBackButtonPress) return onBackButtonPress();
    close();
    return true;
  };

  if (!isDrawn) return null;
  return (
    <Portal onBack={pressBack}>
      <View
        role="dialog"
        aria-modal
        accessibilityLabel={accessibilityLabel}
        onAccessibilityEscape={pressBack}
        // While the sheet closes, it ignores taps and is hidden from screen readers.
        aria-hidden={isLeaving}
        style={[styles.window, isLeaving && styles.untouchable]}
      >
        <GorhomSheet
          ref={sheet}
          index={0}
          snapPoints={modalHeight ? [modalHeight] : undefined}
          enableDynamicSizing={!modalHeight}
          maxDynamicContentSize={maxHeight}
          enablePanDownToClose={panGestureEnabled}
          enableHandlePanningGesture={panGestureEnabled}
          enableContentPanningGesture={panGestureEnabled}
          animationConfigs={hasTransitions ? undefined : withoutMovement}
          handleComponent={withHandle ? Handle : null}
          backdropComponent={closeOnOverlayTap ? ClosingBackdrop : Backdrop}
          backgroundComponent={SheetPanel}
          backgroundStyle={[styles.panel, modalStyle]}
          accessible={false}
          accessibilityRole="none"
          onChange={(index) => {
            if (index < 0) return;
            isWaiting.current = false;
            onOpened?.();
          }}
          onAnimate={(_, index) => {
            if (index < 0) tapGuard.block();
            setIsLeaving(index < 0);
          }}
          onClose={finish}
        >
          {scrolls ? (
            <BottomSheetScrollView style={modalHeight ? styles.fill : undefined} {...scrollViewProps}>
              {children}
            </BottomSheetScrollView>
          ) : (
            // As high as the sheet, so that a list scrolls and elements below it stay visible.
            <BottomSheetView
              style={modalHeight ? { height: modalHeight - (withHandle ? HANDLE_HEIGHT : 0) } : undefined}
            >
              {children}
            </BottomSheetView>
          )}
        </GorhomSheet>
      </View>
    </Portal>
  );
});

const styles = StyleSheet.create({
  window: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
  untouchable: { pointerEvents: 'box-only' },
  header: { height: HANDLE_HEIGHT, alignItems: 'center', paddingTop: 4 },
  handle: { width: 56, height: 4, borderRadius: 2, backgroundColor: Colors.NEUTRAL_40 },
  panel: { borderRadius: 0, borderTopLeftRadius: 8, borderTopRightRadius: 8, backgroundColor: Colors.WHITE },
  backdrop: { backgroundColor: Colors.NEUTRAL },
  fill: { flex: 1 },
});
