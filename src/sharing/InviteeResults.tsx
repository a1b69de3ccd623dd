/*
 * Lists the people found by the search as suggestions under the email field. The found users, the
 * loading flag and the people with access come from the store, while the parent supplies the
 * document and those already chosen. From these, each row learns whether it can be pressed, and a
 * press hands the user to the parent. Focus and blur are passed up as well, because the parent
 * decides how long the panel stays open.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { keepFocus } from '@/platform/screen/keepFocus';
import { getCurrentUserEmail } from '@/state/authentication/authenticationSelectors';
import {
  getLoadingFindShareUser,
  getShareesDocumentState,
  getUserFoundState,
} from '@/state/document/documentSelectors';
import type { DocumentDetail } from '@/state/document/documentState';
import type { FoundUser } from '@/state/records';
import { useAppSelector } from '@/state/storeHooks';
import { Avatar } from '@/ui/components/Avatar';
import { LoadingIcon } from '@/ui/components/Loading';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import { Shadows } from '@/ui/theme/shadows';
import { hasAccessAsMember, isBlocked, selectablePeople } from './invitees';

interface AddShareUserItemProps {
  user: FoundUser;
  /**
   * True if the person already has access, so the row can't be chosen.
   */
  isMember: boolean;
  /**
   * True for the signed-in user. The row shows "You" only if isMember is true as well.
   */
  isOwn: boolean;
  onPress: () => void;
}

/**
 * A user without a name is shown as "Pending user" in the primary color, and the avatar falls back
 * to the email address.
 */
const AddShareUserItem = ({ user, isMember, isOwn, onPress }: AddShareUserItemProps) => {
  const isBarred = isBlocked(user);
  // Either reason dims the row and disables it, but only a blocked user gets a note that explains
  // it.
  const isDisabled = isMember || isBarred;
  return (
    <ScaleTouchable
      disabled={isDisabled}
      onPress={onPress}
      accessibilityLabel={`${user.name || 'Pending user'}, ${user.email}`}
      style={[styles.result, isDisabled && styles.disabled]}
    >
      <Avatar source={user.avatarRemoteId} authorName={user.name || user.email} wrapperStyle={styles.avatar} />
      <View style={styles.fill}>
        <Text color={user.name ? undefined : Colors.PRIMARY} numberOfLines={1}>
          {user.name || 'Pending user'}
        </Text>
        <Text type="caption" gray numberOfLines={1}>
          {user.email}
        </Text>
        {isBarred && (
          <View style={styles.note}>
            <Icon name="basic-info" size={16} />
            <Text type="caption">You cannot change permission of this user</Text>
          </View>
        )}
      </View>
      {isMember && isOwn && <Text gray>You</Text>}
    </ScaleTouchable>
  );
};

interface InviteeResultsProps {
  document: DocumentDetail;
  chosen: FoundUser[];
  onChoose: (user: FoundUser) => void;
  /**
   * Called when the focus enters the panel. The parent uses it to cancel a close that the blur of
   * the field has scheduled.
   */
  onFocus: () => void;
  onBlur: () => void;
}

/** Floats above its parent's content. */
export function InviteeResults({ document, chosen, onChoose, onFocus, onBlur }: InviteeResultsProps) {
  const userFound = useAppSelector(getUserFoundState);
  const isLoading = useAppSelector(getLoadingFindShareUser);
  const { isPersonal, ownerId } = document;
  const members = useAppSelector(getShareesDocumentState);
  const userEmail = useAppSelector(getCurrentUserEmail);
  const offered = selectablePeople(userFound, chosen);
  // Without anyone to offer, nothing is drawn, not even the loading icon. The icon therefore
  // appears only over a list that is already there. This return has to stay below the selectors,
  // because hooks must run in every render.
  if (offered.length === 0) return null;
  // Taps are always passed on to the rows. Otherwise the first tap with an open keyboard would
  // only close the keyboard. The email address is the key of a row, so it must be unique among the
  // offered users.
  return (
    <View style={styles.room}>
      <View
        {...keepFocus}
        role="group"
        accessibilityLabel="Suggestions"
        onFocus={onFocus}
        onBlur={onBlur}
        style={styles.panel}
      >
        <ScrollView keyboardShouldPersistTaps="always" style={styles.list}>
          {offered.map((user) => (
            <AddShareUserItem
              key={user.email}
              user={user}
              isMember={hasAccessAsMember(user, { isPersonal, ownerId, members, userEmail })}
              isOwn={user.email === userEmail}
              onPress={() => onChoose(user)}
            />
          ))}
        </ScrollView>
        {isLoading && (
          <View style={styles.veil}>
            <LoadingIcon style={styles.loading} />
          </View>
        )}
      </View>
    </View>
  );
}

/**
 * The room covers the whole parent, but box-none lets touches beside the panel reach the content
 * below. The list is at most 256 high, which fits four rows of the minimum height of 64. If the
 * keyboard leaves less space, the maximum height of the panel keeps it inside the parent.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  room: { ...StyleSheet.absoluteFill, zIndex: 1, paddingHorizontal: 24, paddingBottom: 16, pointerEvents: 'box-none' },
  panel: { ...Shadows.popoverShadow, maxHeight: '100%', borderRadius: 8, backgroundColor: Colors.WHITE },
  list: { maxHeight: 256 },
  result: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 64,
    paddingHorizontal: 16,
    paddingVertical: 8,
  },
  disabled: { opacity: 0.5 },
  avatar: { width: 32, height: 32 },
  note: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  veil: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.WHITE_OPACITY(0.6),
  },
  loading: { width: 32, height: 32 },
});
