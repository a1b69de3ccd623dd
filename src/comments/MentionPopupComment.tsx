/*
 * Shows a list of people at the comment field while the user types a mention, and leaves the focus
 * in the editor. The filter yields the people; their emails go to the editor, which handles the
 * arrow keys and reports the chosen index back. That index highlights an entry, scrolls to it and
 * selects the name for `SpokenText`. A tap on an entry passes its email to `onPick`, and a tap
 * beside the popup calls `onClose`.
 */
import { type RefObject, useEffect, useRef, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { keepFocus } from '@/platform/screen/keepFocus';
import { Avatar } from '@/ui/components/Avatar';
import { LoadingIcon } from '@/ui/components/Loading';
import { positionPopover } from '@/ui/components/positionPopover';
import { SpokenText } from '@/ui/components/SpokenText';
import { Text } from '@/ui/components/Text';
import { useAnchorRectangle } from '@/ui/components/useAnchorRectangle';
import { Portal } from '@/ui/dialogs/PortalHost';
import { Colors } from '@/ui/theme/colors';
import { Shadows } from '@/ui/theme/shadows';
import type { MentionCandidate } from './commentsApi';
import type { Editor } from './editor/QuillEditor';
import { useMentionSearch } from './useMentionSearch';

/**
 * Used for the row style, the popup's height and the scroll offset, which agree only while each
 * row has exactly this height.
 */
const ENTRY_HEIGHT = 56;
const SHOWN_ENTRIES = 2;

interface PersonProps extends MentionCandidate {
  isChosen: boolean;
  onPress: () => void;
}

const Person = ({ name, email, avatarRemoteId, isChosen, onPress }: PersonProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={`Mention ${name}`}
    onPress={onPress}
    style={[styles.person, isChosen && styles.chosen]}
  >
    <Avatar source={avatarRemoteId} authorName={name} wrapperStyle={styles.avatar} />
    <View style={styles.names}>
      <Text type="body2_medium" numberOfLines={1}>
        {name}
      </Text>
      <Text type="caption" color={Colors.NEUTRAL_60} numberOfLines={1}>
        {email}
      </Text>
    </View>
  </Pressable>
);

/** Returns the index chosen with the arrow keys. The editor handles these keys, because it keeps the focus. */
function useChoiceByKeys(editor: RefObject<Editor | null>, people: MentionCandidate[]) {
  // -1 means that nothing is chosen: no row is highlighted, and `people[-1]` is undefined, so
  // there is no name to speak.
  const [chosen, setChosen] = useState(-1);
  // `on` returns its unsubscribe function, which thereby becomes the cleanup of this effect.
  useEffect(() => editor.current?.on('choice-change', ({ index }) => setChosen(index)), [editor]);
  useEffect(() => {
    // Kept for the cleanup, when the ref may already be empty.
    const text = editor.current;
    // The editor reports its choice as an index into this list, so the order must be that of the
    // rows.
    void text?.call(
      'offerPeople',
      people.map(({ email }) => email),
    );
    // Withdraws the offer when the people change or the popup closes, so that the editor doesn't
    // keep a list that is no longer shown.
    return () => void text?.call('offerPeople', []);
  }, [editor, people]);
  return chosen;
}

interface MentionPopupProps {
  /** The comment field, beside which the popup opens. */
  field: RefObject<View | null>;
  editor: RefObject<Editor | null>;
  filter: string;
  /** Result of the last search for this text. */
  found: RefObject<MentionCandidate[] | undefined>;
  onPick: (email: string) => void;
  onClose: () => void;
}

/** Suggests people beside the field in which the user has typed an @. The user can go on typing. */
export function MentionPopupComment({ field, editor, filter, found, onPick, onClose }: MentionPopupProps) {
  const { people, isSearching } = useMentionSearch(filter, found);
  const chosen = useChoiceByKeys(editor, people);
  const list = useRef<ScrollView>(null);
  useEffect(() => {
    // Makes the chosen entry the lower of the two visible ones: index 1 gives offset 0, index 3
    // gives (3 - 2 + 1) * 56 = 112.
    if (chosen >= 0) list.current?.scrollTo({ y: (chosen - SHOWN_ENTRIES + 1) * ENTRY_HEIGHT, animated: false });
  }, [chosen]);
  const anchor = useAnchorRectangle(field);
  const window = useWindowDimensions();
  // An empty popup would swallow the next tap beside it.
  if (!anchor || people.length === 0) return null;

  // One person gives a height of 56. Two or more give 112, and the others are reached by
  // scrolling.
  const size = { width: anchor.width, height: ENTRY_HEIGHT * Math.min(people.length, SHOWN_ENTRIES) };
  const { left, top } = positionPopover({ anchor, size, window, gap: 0, placement: 'above' });
  // The full-screen `Pressable` comes before the box and so lies beneath it, where it receives
  // only taps outside the box.
  return (
    <Portal>
      <Pressable {...keepFocus} accessible={false} tabIndex={-1} style={StyleSheet.absoluteFill} onPress={onClose} />
      <View {...keepFocus} style={[styles.box, size, { left, top }]}>
        <ScrollView ref={list} keyboardShouldPersistTaps="handled">
          {people.map((person, index) => (
            <Person key={person._id} {...person} isChosen={index === chosen} onPress={() => onPick(person.email)} />
          ))}
        </ScrollView>
        {/* Tells screen readers the choice, because the focus stays in the editor. */}
        <SpokenText>{people[chosen]?.name}</SpokenText>
        {isSearching && (
          <View style={styles.veil}>
            <LoadingIcon style={styles.loading} />
          </View>
        )}
      </View>
    </Portal>
  );
}

const styles = StyleSheet.create({
  box: { position: 'absolute', borderRadius: 8, backgroundColor: Colors.WHITE, ...Shadows.shadow },
  person: { height: ENTRY_HEIGHT, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 16 },
  chosen: { backgroundColor: Colors.SECONDARY_20 },
  avatar: { width: 32, height: 32 },
  loading: { width: 24, height: 24 },
  names: { flex: 1, marginLeft: 12 },
  veil: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.WHITE_OPACITY(0.3),
  },
});
