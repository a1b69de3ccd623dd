/*
 * Renders one row of a sharing list, either for a person with access or for somebody asking for
 * it, plus a skeleton for loading. What the user may do comes ready-made in `rules`; the row only
 * turns it into enabled or disabled controls. A request row can offer Reject and Accept, while a
 * row for a person with access has a role button. Presses go to the parent through callbacks, and
 * the row holds no selection itself.
 */
import { memo, useRef } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { REQUEST_PERMISSION_DESCRIPTION, RoleOfOrganization, RoleOrgFilter } from '@/state/document/documentEnums';
import { Avatar } from '@/ui/components/Avatar';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Skeleton, type SkeletonShape } from '@/ui/components/Skeleton';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import type { personRules, SharePerson } from './sharingRules';

interface UserShareItemProps {
  person: SharePerson;
  /**
   * Result of `personRules` for this person; the row reads `label`, `canEditPermission` and
   * `canAcceptRequest` from it.
   */
  rules: ReturnType<typeof personRules>;
  isRequest: boolean;
  isSelected: boolean;
  userId: string | undefined;
  /**
   * Besides the person, the receiver gets a ref to the role button that was pressed.
   */
  onPressRole: (person: SharePerson, control: React.RefObject<View | null>) => void;
  onAnswer: (requests: SharePerson[], isAccepted: boolean) => void;
  /** Selects or deselects the request. */
  onToggle?: (person: SharePerson) => void;
  onLongPress: (person: SharePerson) => void;
}

/**
 * Only these workspace roles get a line of their own in the row. The wide element type lets
 * `includes` take a plain string.
 */
const titledRoles: (string | undefined)[] = [
  RoleOrgFilter.ORGANIZATION_ADMIN,
  RoleOrgFilter.BILLING_MODERATOR,
  RoleOrgFilter.TEAM_ADMIN,
];

const RequestedRole = ({ role }: { role: string }) => {
  const wanted = REQUEST_PERMISSION_DESCRIPTION[role.toUpperCase()];
  // A spectator request shows its description alone, without the words "is requesting to" in
  // front.
  if (role === 'spectator') return <Text type="caption">{wanted}</Text>;
  return (
    <Text type="caption">
      is requesting to <Text type="caption_semiBold">{wanted}</Text>
    </Text>
  );
};

const WorkspaceRole = ({ role }: { role: string }) => (
  <Text type="caption" color={role === RoleOrgFilter.BILLING_MODERATOR ? Colors.SECONDARY : Colors.PRIMARY}>
    {RoleOfOrganization[role]}
  </Text>
);

function RoleButton({ person, rules, onPressRole }: Pick<UserShareItemProps, 'person' | 'rules' | 'onPressRole'>) {
  const control = useRef<View>(null);
  // Without the right to edit, the button is disabled, has no arrow and changes its text colour;
  // the label Owner has its own colour in both cases.
  const { label, canEditPermission } = rules;
  const color = canEditPermission ? Colors.NEUTRAL : Colors.SECONDARY;
  return (
    <ScaleTouchable
      ref={control}
      disabled={!canEditPermission}
      onPress={() => onPressRole(person, control)}
      hitSlop={{ top: 20, bottom: 20 }}
      accessibilityLabel={`${label ?? ''}, ${person.name || person.email}`}
      style={styles.role}
    >
      <Text color={label === 'Owner' ? Colors.NEUTRAL_40 : color}>{label}</Text>
      {canEditPermission && <Icon name="basic-dropdown-down" size={16} />}
    </ScaleTouchable>
  );
}

/**
 * The hit areas reach outwards, left of Reject and right of Accept, but not into the gap between
 * them, so that they don't overlap.
 */
const Answers = ({ onAnswer }: { onAnswer: (isAccepted: boolean) => void }) => (
  <View style={styles.answers}>
    <ScaleTouchable onPress={() => onAnswer(false)} hitSlop={{ top: 20, bottom: 20, left: 30 }}>
      <Text type="body2_medium" color={Colors.PRIMARY}>
        Reject
      </Text>
    </ScaleTouchable>
    <ScaleTouchable onPress={() => onAnswer(true)} hitSlop={{ top: 20, bottom: 20, right: 30 }}>
      <Text type="body2_medium" color={Colors.SUCCESS_90}>
        Accept
      </Text>
    </ScaleTouchable>
  </View>
);

/** A person who has access to the document, or requests it. */
export const UserShareItem = memo(function UserShareItem({
  person,
  rules,
  isRequest,
  isSelected,
  userId,
  onPressRole,
  onAnswer,
  onToggle,
  onLongPress,
}: UserShareItemProps) {
  const { id, name, email, avatarRemoteId, role, workspaceRole } = person;
  // Also switches pressing and long pressing off for the whole person area, because `disabled`
  // covers both.
  const canAnswer = rules.canAcceptRequest;
  // Selecting a request swaps the avatar for a check mark and hides the row's own answer buttons,
  // so a selected request is not answered from its row. An empty name falls back to the email
  // address for the avatar and the accessibility label, but the visible title then says "Pending
  // user".
  return (
    <View style={[styles.entry, isSelected && styles.selected]}>
      <ScaleTouchable
        scale={0.99}
        disabled={!canAnswer}
        onPress={() => onToggle?.(person)}
        onLongPress={() => onLongPress(person)}
        accessibilityLabel={name || email}
        accessibilityState={{ selected: isSelected, disabled: !canAnswer }}
        aria-selected={canAnswer ? isSelected : undefined}
        style={styles.person}
      >
        {isSelected ? (
          <View style={styles.badge}>
            <Icon name="basic-check-secondary-60" size={18} color={Colors.PRIMARY} />
          </View>
        ) : (
          <Avatar source={avatarRemoteId} authorName={name || email} />
        )}
        <View style={styles.texts}>
          <Text type={isRequest ? 'body2_semiBold' : 'body2_medium'} numberOfLines={1}>
            {name || <Text color={Colors.PRIMARY}>Pending user</Text>}
            {id === userId && ' (you)'}
          </Text>
          {isRequest && <RequestedRole role={role} />}
          {workspaceRole && titledRoles.includes(workspaceRole) && <WorkspaceRole role={workspaceRole} />}
          <Text type="caption" gray numberOfLines={1}>
            {email}
          </Text>
        </View>
      </ScaleTouchable>
      {!isRequest && <RoleButton person={person} rules={rules} onPressRole={onPressRole} />}
      {isRequest && canAnswer && !isSelected && <Answers onAnswer={(isAccepted) => onAnswer([person], isAccepted)} />}
    </View>
  );
});

/**
 * Radius 20 is half of 40, which makes the square a circle. With 16 above and 16 below, it is
 * centred in the placeholder's height of 72.
 */
const picture: SkeletonShape = { x: 24, y: 16, width: 40, height: 40, radius: 20 };
const email: SkeletonShape = { x: 82, y: 46, width: 168, height: 11 };
const personShapes = [picture, { x: 82, y: 20, width: 125, height: 15 }, email];
/** Members have a role between their name and their email address. */
const memberShapes = [
  picture,
  { x: 82, y: 10, width: 125, height: 15 },
  { x: 82, y: 30, width: 40, height: 11 },
  email,
];

/** Placeholder for one person while the list loads. */
export const LoadingShareItemComponent = ({ isOrg }: { isOrg: boolean }) => (
  <Skeleton width={useWindowDimensions().width} height={72} shapes={isOrg ? memberShapes : personShapes} />
);

const styles = StyleSheet.create({
  entry: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 72,
    paddingHorizontal: 24,
    paddingVertical: 8,
  },
  person: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12 },
  selected: { borderRadius: 8, backgroundColor: Colors.SECONDARY_20 },
  badge: {
    width: 40,
    height: 40,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.WHITE,
  },
  texts: { flex: 1 },
  role: { flexDirection: 'row', alignItems: 'center', height: 24 },
  answers: { flexDirection: 'row', gap: 16 },
});
