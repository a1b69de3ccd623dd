/*
 * Shows the screen on which a user searches for people, collects them as chips and invites them
 * with one role and an optional message. Typing drives the search, and the results float over the
 * chips while the field or the results have the focus. Choosing a result adds it to the
 * invitation, which then reveals the role, the message and an enabled Save button. Leaving with
 * chosen people asks for confirmation unless the invitation has been sent.
 */
import { useEffect, useRef, useState } from 'react';
import { KeyboardAvoidingView, type TextInput as PlatformInput, ScrollView, StyleSheet, View } from 'react-native';
import { isIOS, isTablet } from '@/platform/platformInfo';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { NavigationService } from '@/state/navigation/navigationService';
import { useScreenKey } from '@/state/navigation/useScreenKey';
import type { FoundUser } from '@/state/records';
import { Button } from '@/ui/components/Button';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { Text } from '@/ui/components/Text';
import { TextInput } from '@/ui/components/TextInput';
import { Icon } from '@/ui/icons/Icon';
import { ImageAssets } from '@/ui/images/imageAssets';
import { useCloseGuard } from '@/ui/openFromOutside';
import { Colors } from '@/ui/theme/colors';
import { InviteeResults } from './InviteeResults';
import { PermissionContainer } from './PermissionContainer';
import { ShareCard } from './ShareCard';
import { StorageNotice } from './ShareHeader';
import { SHARE_PERMISSION_BULK_UPDATE } from './sharingVocabulary';
import { useInvitation } from './useInvitation';
import { useInviteeSearch } from './useInviteeSearch';
import { type SharedDocumentParams, useDocumentOfScreen } from './useSharedDocument';

/** Waits until the screen has slid in. The keyboard wouldn't open before. */
const FOCUS_DELAY_MS = 300;
/**
 * Limits the input and is also the second number of the counter.
 */
const MAX_MESSAGE_LENGTH = 3000;

/**
 * Used by mayClose as its last resort, so the dialog appears only if there is something to lose.
 */
const confirmDiscard = () =>
  ConfirmModalService.isConfirmed({
    image: ImageAssets.TOAST_WARNING,
    title: 'Discard unsaved changes?',
    labelButtonYes: 'Discard',
    labelButtonNo: 'Cancel',
  });

/**
 * A user whose _id equals the email address is marked as pending. In a narrow chip, the address is
 * cut off while the pending mark keeps its full width.
 */
const Chip = ({ user, onRemove }: { user: FoundUser; onRemove: () => void }) => (
  <View style={styles.chip}>
    <View style={styles.person}>
      <Text type="caption" numberOfLines={1} style={styles.email}>
        {user.email}
      </Text>
      {user._id === user.email && (
        <Text type="caption" color={Colors.PRIMARY} style={styles.whole}>
          {' (Pending user)'}
        </Text>
      )}
    </View>
    <ScaleTouchable onPress={onRemove} accessibilityLabel={`Remove ${user.email}`}>
      <Icon name="basic-close" size={16} />
    </ScaleTouchable>
  </View>
);

/**
 * The counter shows the string length, as in 5/3000 for "Hello". Many emoji count as two, because
 * length counts UTF-16 units. The input doesn't scroll by itself, so long text makes it grow and
 * the surrounding ScrollView scrolls.
 */
function Message({ value, onChange }: { value: string; onChange: (text: string) => void }) {
  return (
    <View style={styles.message}>
      <View style={styles.messageTitle}>
        <Text type="body2_medium" style={styles.fill}>
          Add Message <Text type="caption">(Optional)</Text>
        </Text>
        <Text type="caption" gray>{`${value.length}/${MAX_MESSAGE_LENGTH}`}</Text>
      </View>
      <TextInput
        type="borderBottom"
        placeholder="Your message here"
        isDisplayTitle={false}
        value={value}
        onChangeText={onChange}
        maxLength={MAX_MESSAGE_LENGTH}
        autoCapitalize="sentences"
        scrollEnabled={false}
        multiline
      />
    </View>
  );
}

/** Open while the email field or the results have the focus. Keyboard users reach the results from the field. */
function useResultsPanel() {
  const [isOpen, setIsOpen] = useState(false);
  // The timer of a pending close. It is in a ref because open must be able to cancel it without a
  // render in between.
  const closing = useRef<ReturnType<typeof setTimeout>>(undefined);
  const open = () => {
    // When the focus moves from the field to a result, the blur schedules a close and the focus
    // event then calls open. Without this line, the timer would still close the panel.
    clearTimeout(closing.current);
    setIsOpen(true);
  };
  // Cancels a pending close when the screen unmounts.
  useEffect(() => () => clearTimeout(closing.current), []);
  return {
    isOpen,
    open,
    // Leaves a pending timer alone. It could only close the panel again, and open cancels it.
    close: () => setIsOpen(false),
    // Closes with a delay, because the focus may be moving between the field and the results.
    closeSoon: () => {
      // Keeps at most one timer pending. Otherwise the ref would lose the older one, and open
      // couldn't cancel it.
      clearTimeout(closing.current);
      closing.current = setTimeout(() => setIsOpen(false));
    },
  };
}

/** Finds people by their email address and invites them to the document. */
export function AddShareUser({ route: { params } }: { route: { params: SharedDocumentParams } }) {
  const { documentId } = params;
  const document = useDocumentOfScreen(params);
  const { users, add, remove, role, setRole, message, setMessage, save, isSent } = useInvitation(documentId, document);
  const search = useInviteeSearch(documentId);
  const screen = useScreenKey();
  // Nothing is left to discard once the invitation has been sent.
  const mayClose = async () => users.length === 0 || (await isSent.current) || confirmDiscard();
  // Used for a press outside the card, and pops two levels instead of one. With no one chosen, it
  // closes at once. With two people chosen and nothing sent, the dialog decides.
  const closeAll = async () => {
    if (await mayClose()) NavigationService.pop(screen, 2);
  };
  // Other ways of leaving the screen follow the same rule as a press outside the card.
  useCloseGuard(mayClose);
  const field = useRef<PlatformInput>(null);
  const results = useResultsPanel();

  useEffect(() => {
    const timer = setTimeout(() => field.current?.focus(), FOCUS_DELAY_MS);
    // Prevents a late focus call if the screen closes within the delay.
    return () => clearTimeout(timer);
  }, []);

  // Passed to the results as onChoose. It adds the user, resets the search, settles the focus and
  // then closes the panel.
  const choose = (user: FoundUser) => {
    add(user);
    search.reset();
    // After a choice by keyboard, the focus is on an entry that disappears. Return it to the field.
    if (field.current?.isFocused()) field.current.blur();
    else field.current?.focus();
    // Comes after the focus change, because focus in the field opens the panel.
    results.close();
  };

  return (
    <ShareCard onPressOutside={closeAll}>
      <TavixHeader title="Invite people" enableSafeArea={!isTablet()} />
      <StorageNotice document={document} />
      <View onFocus={results.open} onBlur={results.closeSoon}>
        <TextInput
          ref={field}
          placeholder="Enter email address"
          isDisplayTitle={false}
          iconLeft="add-user"
          clearIcon
          value={search.text}
          onChangeText={(text) => {
            search.change(text);
            // After a choice by keyboard, the field has the focus but the panel is closed. No new
            // focus event would open it, so typing has to.
            results.open();
          }}
          onClearInput={search.clear}
          onFocus={search.focus}
          autoCapitalize="none"
          autoCorrect={false}
          inputMode="email"
          style={styles.field}
        />
      </View>
      <KeyboardAvoidingView behavior={isIOS ? 'padding' : undefined} style={styles.fill}>
        {/* Without this view, the results would ignore the padding above the keyboard. */}
        <View style={styles.fill}>
          {results.isOpen && (
            <InviteeResults
              document={document}
              chosen={users}
              onChoose={choose}
              onFocus={results.open}
              onBlur={results.closeSoon}
            />
          )}
          <ScrollView contentContainerStyle={styles.content} keyboardDismissMode="interactive">
            {users.length > 0 && (
              <>
                <View style={styles.chips}>
                  {users.map((user) => (
                    <Chip key={user.email} user={user} onRemove={() => remove(user)} />
                  ))}
                </View>
                <View style={styles.divider} />
                <PermissionContainer permission={role} options={SHARE_PERMISSION_BULK_UPDATE} onChange={setRole} />
                <Message value={message} onChange={setMessage} />
              </>
            )}
          </ScrollView>
          <Button label="Save" disabled={users.length === 0} onPress={save} style={styles.save} />
        </View>
      </KeyboardAvoidingView>
    </ShareCard>
  );
}

/**
 * The message has an automatic top margin, which pushes it to the bottom of the content. That
 * works because the content grows to fill the ScrollView. The maximum width of a chip makes a long
 * address shrink instead of overflowing the row.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  field: { marginHorizontal: 24, marginBottom: 12 },
  content: { flexGrow: 1, gap: 16, paddingHorizontal: 24, paddingVertical: 4 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    maxWidth: '100%',
    paddingHorizontal: 12,
    paddingVertical: 6,
    borderRadius: 16,
    backgroundColor: Colors.NEUTRAL_10,
  },
  person: { flexShrink: 1, flexDirection: 'row' },
  email: { flexShrink: 1 },
  whole: { flexShrink: 0 },
  divider: { height: 1, backgroundColor: Colors.NEUTRAL_20 },
  message: { marginTop: 'auto' },
  messageTitle: { flexDirection: 'row', alignItems: 'center' },
  save: { marginHorizontal: 24, marginVertical: 16 },
});
