/*
 * Draws a person as a row with avatar, name and email, in two variants: one that can be ticked and
 * one that can be added. Both wrap the same PersonDetails in a touchable and pass it what belongs
 * at the row's end. They hold no state, so the caller decides what is ticked or added and must
 * update it on press.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Avatar } from '@/ui/components/Avatar';
import { CheckBox } from '@/ui/components/CheckBox';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';

interface Person {
  /**
   * Without a name, or with an empty one, the row reads "Pending user", and the email stands in
   * for the avatar and the accessibility label.
   */
  name?: string;
  email: string;
  avatarRemoteId?: string | null;
}

interface RowProps {
  person: Person;
  onPress: () => void;
}

/**
 * Returns a fragment, so that avatar, texts and children become direct items of the caller's
 * horizontal row. The texts take the remaining width, which pushes the children to the end.
 */
const PersonDetails = ({
  person: { name, email, avatarRemoteId },
  children,
}: {
  person: Person;
  children?: ReactNode;
}) => (
  <>
    <Avatar source={avatarRemoteId} authorName={name || email} type="caption" wrapperStyle={styles.image} />
    <View style={styles.texts}>
      {name ? (
        <Text type="body2_semiBold" numberOfLines={1}>
          {name}
        </Text>
      ) : (
        <Text type="body2_semiBold" color={Colors.PRIMARY}>
          Pending user
        </Text>
      )}
      <Text type="caption_normal" gray numberOfLines={1}>
        {email}
      </Text>
    </View>
    {children}
  </>
);

/** The whole row works as a checkbox. */
export const InvitedPerson = ({ person, isTicked, onPress }: RowProps & { isTicked: boolean }) => (
  <ScaleTouchable
    accessibilityRole="checkbox"
    accessibilityLabel={person.name || person.email}
    aria-checked={isTicked}
    onPress={onPress}
    style={styles.row}
  >
    <PersonDetails person={person}>
      <View style={styles.untouchable} aria-hidden>
        <CheckBox value={isTicked} />
      </View>
    </PersonDetails>
  </ScaleTouchable>
);

/**
 * An added person stays visible but dimmed, and the disabled row prevents adding them twice.
 */
export const FoundPerson = ({ person, isAdded, onPress }: RowProps & { isAdded: boolean }) => (
  <ScaleTouchable
    accessibilityRole="button"
    accessibilityLabel={person.name || person.email}
    disabled={isAdded}
    onPress={onPress}
    style={[styles.row, isAdded && styles.added]}
  >
    <PersonDetails person={person}>{isAdded && <Text gray>Added</Text>}</PersonDetails>
  </ScaleTouchable>
);

/**
 * With pointerEvents "none", a touch on the checkbox goes to the row, which is the only one with a
 * press handler.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', minHeight: 56, paddingVertical: 8 },
  added: { opacity: 0.5 },
  image: { width: 32, height: 32, borderRadius: 16 },
  texts: { flex: 1, marginHorizontal: 12 },
  untouchable: { pointerEvents: 'none' },
});
