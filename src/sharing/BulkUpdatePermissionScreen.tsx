/*
 * Shows the screen that gives one role to everyone on the invited list, the member list or both.
 * The rights of the user and the kind of document decide whether the lists can be ticked or the
 * invited list is fixed. The chosen lists then decide which of two store actions is dispatched.
 * Without a list, there is no role to pick and nothing to update.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { CRASH_LOG_EVENT, Crashlog } from '@/services/errors/crashlog';
import { DocumentLinkPermission } from '@/state/document/documentEnums';
import { bulkUpdateDocumentInvitedList, bulkUpdateDocumentMemberList } from '@/state/document/documentSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { useGoBack, useScreenKey } from '@/state/navigation/useScreenKey';
import { useAppDispatch } from '@/state/storeHooks';
import { Button } from '@/ui/components/Button';
import { CheckBox } from '@/ui/components/CheckBox';
import { ScrollPage } from '@/ui/components/ScrollPage';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';
import { PermissionContainer } from './PermissionContainer';
import { ShareCard } from './ShareCard';
import { useShareView } from './shareView';
import { managesWorkspace } from './sharingRules';
import { SHARE_PERMISSION_BULK_UPDATE, ShareOrgFilterTypes, shareTabLabels } from './sharingVocabulary';
import { type SharedDocumentParams, useDocumentOfScreen } from './useSharedDocument';

const { Invited, Member } = ShareOrgFilterTypes;

/**
 * Describes one row, which stands for a whole list of people.
 */
interface ListChoiceProps {
  list: ShareOrgFilterTypes;
  isChosen: boolean;
  /** Undefined if there is only one list. */
  onChange?: (isChosen: boolean) => void;
}

/**
 * With onChange, the row is a checkbox. Without it, the row is plain text, because there is
 * nothing to choose.
 */
const ListChoice = ({ list, isChosen, onChange }: ListChoiceProps) => (
  <View style={[styles.choice, isChosen && styles.chosen]}>
    {onChange ? (
      <CheckBox label={shareTabLabels[list]} value={isChosen} onChange={onChange} icon="basic-check" />
    ) : (
      <Text>{shareTabLabels[list]}</Text>
    )}
  </View>
);

/** Gives all people on a list the same role. */
export function BulkUpdatePermission({ route: { params } }: { route: { params: SharedDocumentParams } }) {
  const screen = useScreenKey();
  const goBack = useGoBack();
  const dispatch = useAppDispatch();
  const { documentId } = params;
  const document = useDocumentOfScreen(params);
  const { isPersonal } = document;
  const view = useShareView(document);
  // Both conditions are needed. In a personal document, even a user who manages the workspace gets
  // no choice and no member row.
  const canChoose = !isPersonal && managesWorkspace(view);
  // Holds only what the user ticked. Use isInvited below for decisions, because it also covers the
  // case without a choice.
  const [isInvitedChosen, setIsInvitedChosen] = useState(false);
  const [isMemberChosen, setIsMemberChosen] = useState(false);
  const [role, setRole] = useState<DocumentLinkPermission>(DocumentLinkPermission.Spectator);
  // Users who don't manage the workspace can only change the list of invited people.
  const isInvited = isInvitedChosen || !canChoose;
  // Controls both the role picker and the Update button, so a role can't be sent without a list.
  const hasList = isInvited || isMemberChosen;

  // Invited people alone lead to the invited action with withMembers false, and both lists lead to
  // the same action with withMembers true. Members alone lead to the member action. The button is
  // disabled if neither is chosen, so the last branch can rely on the members being ticked.
  const update = () => {
    // One object serves as the input of either action and as the details of the logged event.
    const input = { documentId, role };
    dispatch(
      isInvited
        ? bulkUpdateDocumentInvitedList({ input, withMembers: isMemberChosen })
        : bulkUpdateDocumentMemberList({ input }),
    );
    Crashlog.trackEvents({ eventName: CRASH_LOG_EVENT.BULK_UPDATE, eventInfo: JSON.stringify(input) });
    // Leaves right after the dispatch, without waiting for the result of the update.
    goBack();
  };

  // A press outside the card pops two levels, while Cancel and Update go back by one step.
  return (
    <ShareCard onPressOutside={() => NavigationService.pop(screen, 2)}>
      <TavixHeader title="Bulk update permissions" enableSafeArea={!isTablet()} />
      <ScrollPage style={styles.content}>
        <Text>Except for administrators, anyone who are in</Text>
        {(isPersonal || view.isMyOrg || view.isMyTeam) && (
          <ListChoice list={Invited} isChosen={isInvited} onChange={canChoose ? setIsInvitedChosen : undefined} />
        )}
        {canChoose && <ListChoice list={Member} isChosen={isMemberChosen} onChange={setIsMemberChosen} />}
        <View style={styles.divider} />
        {hasList && <PermissionContainer permission={role} options={SHARE_PERMISSION_BULK_UPDATE} onChange={setRole} />}
      </ScrollPage>
      <View style={styles.buttons}>
        <Button label="Update" disabled={!hasList} onPress={update} />
        <Button type="secondary" label="Cancel" onPress={goBack} />
      </View>
    </ShareCard>
  );
}

const styles = StyleSheet.create({
  content: { gap: 16, paddingHorizontal: 24, paddingTop: 8 },
  choice: { minHeight: 48, justifyContent: 'center', paddingHorizontal: 16, borderRadius: 8 },
  chosen: { backgroundColor: Colors.SECONDARY_20 },
  divider: { height: 1, backgroundColor: Colors.NEUTRAL_20 },
  buttons: { gap: 12, paddingHorizontal: 24, paddingVertical: 16 },
});
