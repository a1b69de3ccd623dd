/*
 * Lists the people of the current tab and connects them to the actions on them. `useSharees`
 * decides when to load, the share context supplies the people and the selection, and `personRules`
 * decides what the user may do with each person. A press on a role opens one shared menu, while
 * selected requests are answered together in a sheet that replaces the footer. Loading, failed and
 * empty lists have their own displays.
 */
import { useIsFocused } from '@react-navigation/native';
import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useRefetchOnReconnect } from '@/documents/useRefetchOnReconnect';
import { isTablet } from '@/platform/platformInfo';
import { RefreshControl } from '@/platform/screen/RefreshControl';
import { getState } from '@/services/storeAccess';
import { getLoadingDocument } from '@/state/document/documentSelectors';
import { getNextSharees, getShareesDocument, getShareesDocumentOrg } from '@/state/document/documentSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { FailedList } from '@/ui/components/FailedList';
import { ListNotice } from '@/ui/components/ListNotice';
import { RefreshLoading } from '@/ui/components/Loading';
import { PagedList } from '@/ui/components/PagedList';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { RoleMenu } from './RoleMenu';
import { ShareFooter } from './ShareFooter';
import { SheetSelectMultiple } from './SheetSelectMultiple';
import { personRules, type SharePerson } from './sharingRules';
import { ShareOrgFilterTypes, shareTabLabels } from './sharingVocabulary';
import { LoadingShareItemComponent, UserShareItem } from './UserShareItem';
import { useShareActions } from './useShareActions';
import { useShareContext } from './useShareScreen';

/**
 * Loads the people when the screen opens and when the user pulls to refresh. Also reloads them whenever a tab or the
 * screen is shown again, because there is no live event when other users invite someone or leave.
 */
function useSharees() {
  const dispatch = useAppDispatch();
  const { document, documentId, view, tab } = useShareContext();
  const isFocused = useIsFocused();
  const loading = useAppSelector(getLoadingDocument);
  const [isPulled, setIsPulled] = useState(false);
  // Selects the request for organisations in `load`. It may turn true only once the view is known,
  // which is why the effect below also depends on it.
  const hasMembers = view.isOrg && (view.isMyOrg || view.isMyTeam);
  // `isQuiet` is passed on with the request. It is false for opening and pulling, and true for
  // reconnecting.
  const load = (isQuiet = false) =>
    dispatch((hasMembers ? getShareesDocumentOrg : getShareesDocument)({ documentId, isQuiet }));
  // biome-ignore lint/correctness/useExhaustiveDependencies: for another document, and once known to have members
  useEffect(() => {
    // Below another share screen, this one's document isn't known.
    if (isFocused) load();
  }, [documentId, hasMembers]);

  // Starts with the current values, so the first run of the effect below finds nothing new on a
  // focused screen and doesn't repeat the opening load.
  const seen = useRef({ tab, isFocused });
  // An effect event sees the latest document and `load` without making them dependencies, which
  // would rerun the effect when they change.
  const lookAgain = useEffectEvent(() => {
    // The initial tab may change once the document is loaded. Its people are already loading then.
    if (!getLoadingDocument(getState())) load(!!document._id);
  });
  useEffect(() => {
    // Leaving sets `isFocused` to false in `seen`; on return the second condition is true and the
    // people are reloaded. A changed tab is caught by the first condition.
    const isNew = seen.current.tab !== tab || !seen.current.isFocused;
    // Updated even without focus, as the next return is recognised by the stored false.
    seen.current = { tab, isFocused };
    if (isFocused && isNew) lookAgain();
  }, [tab, isFocused]);
  useRefetchOnReconnect(() => load(true));

  const isKnown = !!document._id;
  // Holds the earlier value so that only a change from known to unknown triggers a load, not a
  // document that was unknown from the start.
  const wasKnown = useRef(isKnown);
  // Another document takes this one's place in the store if it finishes loading below this screen.
  const loadReplaced = useEffectEvent(() => isFocused && load());
  useEffect(() => {
    if (wasKnown.current && !isKnown) loadReplaced();
    wasKnown.current = isKnown;
  }, [isKnown]);

  const refreshing = isPulled && loading;
  // Setting state while rendering makes React render again at once, and the condition is then
  // false, so it doesn't loop. It ends the pull, so that a later load for another reason doesn't
  // show the pull indicator.
  if (isPulled && !loading) setIsPulled(false);
  // `load` has to turn on `loading` by the time the pull is rendered; otherwise the line above
  // would clear it immediately.
  const refresh = () => {
    load();
    setIsPulled(true);
  };
  return { loading, refreshing, refresh };
}

function RequestCaption() {
  // The caption also counts people who aren't loaded yet, but selecting all takes the loaded ones:
  // with 20 loaded and 5 following, it says 25 and selects 20.
  const { people, followingCount, selected, setSelected } = useShareContext();
  // Comparing lengths is enough as long as the selection holds people from this list, without
  // duplicates.
  const areAllSelected = selected.length === people.length;
  return (
    <View style={styles.caption}>
      <Text type="caption" style={styles.fill}>
        {`${people.length + followingCount} people are waiting for your approvement`}
      </Text>
      <Text
        type="caption_semiBold"
        color={Colors.SECONDARY_100}
        onPress={() => setSelected(areAllSelected ? [] : people)}
      >
        {areAllSelected ? 'Deselect All' : 'Select All'}
      </Text>
    </View>
  );
}

/**
 * Pairs a person with the control that was pressed, so that one menu can serve the whole list and
 * open at the right place.
 */
interface Pressed {
  person: SharePerson;
  control: RefObject<View | null>;
}

/** Lists the people of a tab, with the actions that the user can take. */
export function ShareList() {
  const screen = useShareContext();
  const { documentId, view, tab, people, followingCount, selected, setSelected } = screen;
  const dispatch = useAppDispatch();
  const { loading, refreshing, refresh } = useSharees();
  const { changeRole, remove, leave, answer } = useShareActions(screen);
  // A ref that is never attached. It stands in as the anchor until a role has been pressed.
  const nowhere = useRef<View>(null);
  const [pressed, setPressed] = useState<Pressed>();
  // Separate from `pressed`, which keeps its value when the menu closes, so the entries and the
  // anchor don't change at that moment.
  const [isMenuOpen, setIsMenuOpen] = useState(false);
  const isRequestTab = tab === ShareOrgFilterTypes.Request;
  // Selecting is no separate mode: it starts with the first selected request, by a long press, and
  // ends when the last one is deselected. While it lasts, a tap toggles a person.
  const isSelecting = selected.length > 0;
  // Tells an empty list from one that failed to load, as both have no people. The failed one
  // offers a retry.
  const isLoaded = useAppSelector((state) => state.document.areShareesLoaded);
  const isLoadingMore = useAppSelector((state) => state.document.loadingShareesFetchMore);
  const pressedRules = pressed && personRules(view, pressed.person, tab);

  // Compares ids, not objects, so a person still counts as selected if a reload brings a new
  // object for them.
  const isSelected = ({ id }: SharePerson) => selected.some((request) => request.id === id);
  // Builds a new array in both cases: with A and B selected, toggling A leaves B, and toggling C
  // gives A, B, C.
  const toggle = (person: SharePerson) =>
    setSelected(isSelected(person) ? selected.filter(({ id }) => id !== person.id) : [...selected, person]);

  const loadMore = () => {
    // Reaching the end does nothing when no people follow. The Invited tab never fetches more this
    // way.
    if (followingCount > 0 && tab !== ShareOrgFilterTypes.Invited) dispatch(getNextSharees({ documentId, list: tab }));
  };

  return (
    <>
      {isRequestTab && people.length > 0 && <RequestCaption />}
      <PagedList
        key={tab}
        data={people}
        onEndReached={loadMore}
        hasNextPage={followingCount > 0}
        isLoadingMore={isLoadingMore}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) =>
          loading ? (
            <LoadingShareItemComponent isOrg={view.isOrg} />
          ) : (
            <UserShareItem
              person={item}
              rules={personRules(view, item, tab)}
              isRequest={isRequestTab}
              isSelected={isSelected(item)}
              userId={view.userId}
              onPressRole={(person, control) => {
                // The person is stored together with opening the menu, so the role, rules and
                // anchor it shows belong to the same press.
                setPressed({ person, control });
                setIsMenuOpen(true);
              }}
              onAnswer={answer}
              onToggle={isSelecting ? toggle : undefined}
              onLongPress={(person) => isRequestTab && !isSelecting && toggle(person)}
            />
          )
        }
        refreshControl={<RefreshControl refreshing={refreshing} onRefresh={refresh} color={Colors.PRIMARY} />}
        ListEmptyComponent={
          loading ? (
            refreshing ? null : (
              <RefreshLoading />
            )
          ) : isLoaded ? (
            <ListNotice image={ImageAssets.EMPTY_BOX} text={`Your ${shareTabLabels[tab].toLowerCase()} is empty`} />
          ) : (
            <FailedList onRetry={refresh} />
          )
        }
        style={styles.fill}
      />
      <SheetSelectMultiple
        isVisible={isSelecting}
        count={selected.length}
        total={people.length + followingCount}
        onAnswer={(isAccepted) => answer(selected, isAccepted)}
        instead={<ShareFooter />}
      />
      <RoleMenu
        isOpen={isMenuOpen}
        onClose={() => setIsMenuOpen(false)}
        anchor={pressed?.control ?? nowhere}
        current={pressed?.person.role.toUpperCase()}
        isSmall={view.isOrg && !isTablet()}
        onChoose={(role) => pressed && changeRole(pressed.person, role)}
        removal={
          pressedRules?.isSelfOnly
            ? { label: 'Remove yourself', isOnly: true, remove: leave }
            : pressedRules?.canRemove
              ? { label: 'Remove', isOnly: false, remove: () => remove(pressed?.person as SharePerson) }
              : undefined
        }
      />
    </>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  caption: { flexDirection: 'row', paddingHorizontal: 24, paddingVertical: 12, backgroundColor: Colors.NEUTRAL_10 },
});
