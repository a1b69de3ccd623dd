/*
 * Fills the space below a phone's thread with the reply editor, a button that leads to it, or
 * nothing. The panel's mode and selected thread decide which: pressing the button calls `start`
 * from `useReply`, and ReplyBox takes the button's place as soon as the mode is a writing mode.
 */
import { useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { RoleOfDocument } from '@/state/document/documentEnums';
import { useAppSelector } from '@/state/storeHooks';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';
import { ViewerContext } from '@/viewer-bridge/ViewerContext';
import { isWritingMode } from './panelModes';
import { ReplyBox } from './ReplyBox';
import { useReply } from './useReply';
import type { ThreadsPanel } from './useThreadsPanel';

/** Shown below a thread on phones: a button to reply, or the reply editor. */
export function AddReplyCommentsCenter({ panel }: { panel: ThreadsPanel }) {
  const { mode, selected } = panel;
  const { start } = useReply(panel, selected);
  const { roleOfDocument = '' } = useContext(ViewerContext).document;
  const isSignedIn = !!useAppSelector(getCurrentUser)._id;
  const { bottom } = useSafeAreaInsets();
  // Must stay below the hooks, because React needs the same hooks to run in each render.
  if (!selected) return null;
  // Comes before the sign-in and role check, which therefore hides only the button, not an open
  // editor. ReplyBox reads its initial text only when it mounts, so a changed `editorKey` is what
  // loads another text.
  if (isWritingMode(mode)) {
    return <ReplyBox key={panel.editorKey} panel={panel} thread={selected} style={styles.box} />;
  }
  if (!isSignedIn || roleOfDocument.toUpperCase() === RoleOfDocument.SPECTATOR) return null;
  return (
    <View style={[styles.line, { paddingBottom: bottom }]}>
      <ScaleTouchable onPress={() => void start()} style={styles.button}>
        <Text color={Colors.PRIMARY}>{selected.isComplete ? 'Add a reply and reopen' : 'Add a Reply'}</Text>
      </ScaleTouchable>
    </View>
  );
}

const styles = StyleSheet.create({
  // The lowest height has room for one line of text.
  box: { flexShrink: 1, minHeight: 200, paddingHorizontal: 24, paddingTop: 16 },
  line: { borderTopWidth: 1, borderTopColor: Colors.NEUTRAL_20 },
  button: { height: 48, alignItems: 'center', justifyContent: 'center' },
});
