/*
 * Shows the personal account as a workspace row with the user's avatar.
 */
import { StyleSheet } from 'react-native';
import type { OrgSelect } from '@/state/records';
import { Avatar } from '@/ui/components/Avatar';
import { WorkspaceRow } from './WorkspaceRow';

interface UserProfileItemProps {
  onPress?: () => void;
  avatarRemoteId?: string | null;
  authorName?: string;
  orgSelect?: OrgSelect;
}

/**
 * Counts as selected when no Zurava is, so an undefined `orgSelect` stands for the personal
 * workspace. No role is passed, so the row has a single line.
 */
export const UserProfileItem = ({ onPress, avatarRemoteId, authorName, orgSelect }: UserProfileItemProps) => (
  <WorkspaceRow
    image={<Avatar source={avatarRemoteId} authorName={authorName} wrapperStyle={styles.avatar} />}
    name={authorName}
    isSelected={!orgSelect}
    onPress={onPress}
  />
);

const styles = StyleSheet.create({ avatar: { width: 44, height: 44, borderRadius: 22 } });
