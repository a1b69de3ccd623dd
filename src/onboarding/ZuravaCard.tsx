/*
 * Draws one suggested Zurava with its picture, shortened name, some members and a button. The
 * status of the suggestion sets the button's label and whether it can be pressed, while the press
 * itself is handled by the parent. On a wide window the button sits beside the details, otherwise
 * below them.
 */
import { StyleSheet, View } from 'react-native';
import { maxLength23 } from '@/services/texts/textHelpers';
import { JoinOrganizationStatus } from '@/state/organization/organizationEnums';
import type { SuggestedOrganization } from '@/state/organization/organizationSlice';
import { Avatar } from '@/ui/components/Avatar';
import { Button } from '@/ui/components/Button';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';
import { useCheckIsWindowTablet } from '@/ui/useCheckIsWindowTablet';

/**
 * The Record type demands a label for each status, so a new status without one fails to compile.
 */
const ButtonTextMapping: Record<JoinOrganizationStatus, string> = {
  [JoinOrganizationStatus.CAN_REQUEST]: 'Request Access',
  [JoinOrganizationStatus.CAN_JOIN]: 'Join',
  [JoinOrganizationStatus.PENDING_INVITE]: 'Accept Invite',
  [JoinOrganizationStatus.REQUESTED]: 'Requested',
};

/**
 * Limit for the avatars; the members beyond it are summed up in one extra disc.
 */
const MAX_MEMBERS = 4;

/**
 * A suggestion without members or totalMember gets the defaults and shows an empty row, which
 * keeps its height.
 */
function Members({ members = [], totalMember = 0 }: SuggestedOrganization) {
  // Based on the total, not on the length of members. A total of 9 shows "+5", while 4 gives 0 and
  // a missing total gives -4, and neither of these shows the extra disc.
  const further = totalMember - MAX_MEMBERS;
  return (
    <View style={styles.members}>
      {members.slice(0, MAX_MEMBERS).map(({ _id, name, avatarRemoteId }) => (
        <View key={_id} style={styles.disc}>
          <Avatar source={avatarRemoteId} authorName={name} type="caption" wrapperStyle={styles.member} />
        </View>
      ))}
      {further > 0 && (
        <View style={styles.disc}>
          <View style={[styles.member, styles.further]}>
            <Text type="caption" color={Colors.WHITE}>{`+${further}`}</Text>
          </View>
        </View>
      )}
    </View>
  );
}

interface Props {
  zurava: SuggestedOrganization;
  onPress: () => void;
}

/** A Zurava that the user can join, with a button for the available action. */
export function ZuravaCard({ zurava, onPress }: Props) {
  // A suggestion without a status is treated as one that needs a request, so its button says
  // "Request Access".
  const status = zurava.status ?? JoinOrganizationStatus.CAN_REQUEST;
  const isWide = useCheckIsWindowTablet();
  // After a request the button stays as a muted, disabled note, so the same request can't be sent
  // again from this card.
  const isRequested = status === JoinOrganizationStatus.REQUESTED;
  return (
    <View style={[styles.card, isWide && styles.row]}>
      <View style={[styles.details, isWide && styles.fill]}>
        <Avatar source={zurava.avatarRemoteId} authorName={zurava.name} type="h4" wrapperStyle={styles.image} />
        <View style={styles.texts}>
          <Text type="body1_semiBold">{maxLength23(zurava.name)}</Text>
          <Members {...zurava} />
        </View>
      </View>
      <Button
        type={isRequested ? 'unnoticed' : 'primary'}
        label={ButtonTextMapping[status]}
        disabled={isRequested}
        onPress={onPress}
        style={isWide ? styles.beside : styles.below}
      />
    </View>
  );
}

/**
 * Each disc is 28 wide with a padding of 2 around an avatar of 24, which leaves a white ring. The
 * margin of -10 makes the next disc start 18 further on and overlap it, with the ring separating
 * the two.
 */
const styles = StyleSheet.create({
  card: {
    marginTop: 16,
    padding: 16,
    borderRadius: 8,
    borderWidth: 1,
    borderColor: Colors.NEUTRAL_20,
  },
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
  details: { flexDirection: 'row', alignItems: 'center' },
  texts: { flex: 1, marginLeft: 16 },
  image: { width: 56, height: 56, borderRadius: 28 },
  members: { flexDirection: 'row', marginTop: 4, height: 28 },
  disc: { width: 28, height: 28, borderRadius: 14, marginRight: -10, padding: 2, backgroundColor: Colors.WHITE },
  member: { width: 24, height: 24, borderRadius: 12 },
  further: { alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.SECONDARY_90 },
  beside: { width: 200, marginLeft: 16 },
  below: { marginTop: 16 },
});
