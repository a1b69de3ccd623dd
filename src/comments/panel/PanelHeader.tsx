/*
 * Draws the top of the comments panel: a draggable header with a pager on phones, and a title with
 * a close button on tablets. The phone header reads the mode, position and threads from the panel.
 * Its title switches the mode through `changeMode`, while its arrows only report a direction to
 * `onStep` and leave the selection to the parent.
 */
import { type GestureResponderHandlers, Keyboard, StyleSheet, View } from 'react-native';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import { ModalCommentMode } from './panelModes';
import type { ThreadsPanel } from './useThreadsPanel';

/** Waits until the keyboard has closed, which would disturb the change. */
const KEYBOARD_MS = 300;
/**
 * Enlarges the touch area of the small arrows without moving their neighbours.
 */
const AROUND = { top: 8, bottom: 8, left: 8, right: 8 };

export const panelTitle = ({ isComments }: ThreadsPanel) => (isComments ? 'All comments' : 'All notes');

interface StepProps {
  label: string;
  icon: 'basic-chevron-left' | 'basic-chevron-right';
  disabled: boolean;
  onPress: () => void;
}

const Step = ({ label, icon, disabled, onPress }: StepProps) => (
  <ScaleTouchable accessibilityLabel={label} disabled={disabled} hitSlop={AROUND} onPress={onPress}>
    <Icon name={icon} color={disabled ? Colors.NEUTRAL_30 : Colors.NEUTRAL_60} />
  </ScaleTouchable>
);

interface HeaderProps {
  panel: ThreadsPanel;
  /**
   * Spread onto the outermost view, so that the whole header drags the sheet, not just the grey
   * bar.
   */
  handle: GestureResponderHandlers;
  /** Selects the next or previous thread. */
  onStep: (step: 1 | -1) => void;
}

export function HeaderCommentsCenter({ panel, handle, onStep }: HeaderProps) {
  // `position` counts from 1. If it is 0 while there are three threads, the pager shows "1/3",
  // Previous is disabled, and Next opens the first thread. Without threads it shows "0/0", and
  // both arrows are disabled because 0 equals the count.
  const { threads, position, mode, changeMode } = panel;
  const isNormal = mode === ModalCommentMode.Normal;
  const count = threads.length;
  // Needs an entry for each mode, because the title is also the button's accessibility label, even
  // when there are no threads and the visible text is left out.
  const titles = {
    [ModalCommentMode.Normal]: 'View all',
    [ModalCommentMode.Edit]: 'View all',
    [ModalCommentMode.AddReply]: 'Reply comment',
    [ModalCommentMode.PageList]: panelTitle(panel),
  };
  // Leads from the single thread to the list, and from the other modes back to the single thread.
  // The target is chosen from the mode at the time of the press, so a second press during the
  // delay asks for the same mode instead of switching back.
  const pressTitle = () => {
    Keyboard.dismiss();
    setTimeout(() => changeMode(isNormal ? ModalCommentMode.PageList : ModalCommentMode.Normal), KEYBOARD_MS);
  };

  // In normal mode, the title, the pager and an empty column share the width equally, which keeps
  // the pager in the middle.
  return (
    <View {...handle} style={styles.header}>
      <View style={styles.bar} />
      <View style={styles.line}>
        <ScaleTouchable
          scale={0.98}
          accessibilityLabel={titles[mode]}
          disabled={isNormal && count === 0}
          onPress={pressTitle}
          style={styles.title}
        >
          {!isNormal && <Icon name="basic-chevron-left" style={styles.back} />}
          {count > 0 && (
            <Text type="body1" numberOfLines={1} color={isNormal ? Colors.PRIMARY : Colors.NEUTRAL}>
              {titles[mode]}
            </Text>
          )}
        </ScaleTouchable>
        {isNormal && (
          <View style={styles.pager}>
            <Step label="Previous" icon="basic-chevron-left" disabled={position <= 1} onPress={() => onStep(-1)} />
            <Text style={styles.position}>{`${position || Math.min(count, 1)}/${count}`}</Text>
            <Step label="Next" icon="basic-chevron-right" disabled={position === count} onPress={() => onStep(1)} />
          </View>
        )}
        {isNormal && <View style={styles.column} />}
      </View>
    </View>
  );
}

/**
 * `close` is expected to save an unsent reply first, as the `leave` function of
 * ModalCommentsCenter does.
 */
export const HeaderCommentsCenterTablet = ({ title, close }: { title: string; close: () => void }) => (
  <View style={styles.tabletHeader}>
    <ScaleTouchable accessibilityLabel="Close" onPress={close}>
      <Icon name="basic-close" />
    </ScaleTouchable>
    <Text type="body1_semiBold" accessibilityRole="header" style={styles.tabletTitle}>
      {title}
    </Text>
  </View>
);

/**
 * A plain object, so that both headers can spread it into their styles. `styles.line` is something
 * else: the row inside the phone header.
 */
const line = { borderBottomWidth: 1, borderBottomColor: Colors.NEUTRAL_20 } as const;

const styles = StyleSheet.create({
  header: { ...line, userSelect: 'none' },
  bar: {
    alignSelf: 'center',
    width: 56,
    height: 4,
    borderRadius: 2,
    marginVertical: 4,
    backgroundColor: Colors.NEUTRAL_40,
  },
  line: { flexDirection: 'row', alignItems: 'center', paddingVertical: 16, paddingHorizontal: 24 },
  column: { flex: 1 },
  title: { flex: 1, flexDirection: 'row', alignItems: 'center' },
  back: { marginRight: 8 },
  pager: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  position: { marginHorizontal: 8 },
  tabletHeader: { height: 64, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 24, ...line },
  tabletTitle: { marginLeft: 20 },
});
