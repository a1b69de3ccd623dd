/*
 * Lists the collaborators to invite and lets the user search for more in the same list. One search
 * state, created in the list component, drives both the text field and the choice between invited
 * people and search results. Invited people come from the store, while the context holds the IDs
 * of those the user has unticked. The introduction above them depends on the Google account and on
 * the domain of the user's email.
 */
import { useContext } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, StyleSheet, View } from 'react-native';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { getUserFoundState } from '@/state/document/documentSelectors';
import { getUsersSameDomainState } from '@/state/organization/organizationSelectors';
import type { FoundUser } from '@/state/records';
import { useAppSelector } from '@/state/storeHooks';
import { Text } from '@/ui/components/Text';
import { TextInput } from '@/ui/components/TextInput';
import { Colors } from '@/ui/theme/colors';
import { CreateZuravaContext } from './createZuravaContext';
import { FoundPerson, InvitedPerson } from './PersonRow';
import { useCollaboratorSearch } from './useCollaborators';

function Introduction({ googleEmail }: { googleEmail: string }) {
  const { t } = useTranslation();
  const { isPopularDomain } = useAppSelector(getCurrentUser);
  // The Google text takes priority over the domain. With no Google email and `isPopularDomain`
  // true, the result is 'descriptionPopularDomain'; with an email, the domain makes no difference.
  const ofDomain = isPopularDomain ? 'descriptionPopularDomain' : 'descriptionNotPopularDomain';
  const description = googleEmail ? 'descriptionConnectGoogle' : ofDomain;
  return (
    <View>
      <Text type="h4" accessibilityRole="header">
        {t('searchUserCreateZurava.addCollaboratorsText.addCollaborators')}
      </Text>
      {!!googleEmail && (
        <>
          <Text style={styles.line}>{t('searchUserCreateZurava.addCollaboratorsText.youSignedInWith')}</Text>
          <Text type="body2_semiBold">{googleEmail}</Text>
        </>
      )}
      <Text gray style={styles.line}>
        {t(`searchUserCreateZurava.addCollaboratorsText.${description}`)}
      </Text>
    </View>
  );
}

/**
 * Gets the search from the list instead of calling the hook itself, since a second call would have
 * its own state and the list wouldn't follow the typing.
 */
function SearchField({ search }: { search: ReturnType<typeof useCollaboratorSearch> }) {
  const { t } = useTranslation();
  // Losing focus and clearing are separate events: blur calls `leave`, while the clear icon calls
  // `end`. The icon appears only once there is a keyword.
  return (
    <View style={styles.search}>
      <Text type="caption" gray style={styles.caption}>
        {t('searchUserCreateZurava.searchInput.searchToInviteOthersViaEmail')}
      </Text>
      <TextInput
        isDisplayTitle={false}
        placeholder={t('searchUserCreateZurava.searchInput.placeholder')}
        iconLeft="basic-search"
        autoCorrect={false}
        value={search.keyword}
        onChangeText={search.type}
        onFocus={search.begin}
        onBlur={search.leave}
        icon={search.keyword ? 'basic-close' : undefined}
        iconLabel="Clear"
        onIconClick={search.end}
      />
    </View>
  );
}

/**
 * Stands for the search field among the people in the list data. It is also the item's key, so it
 * must differ from the user IDs.
 */
const SEARCH = 'search';

/** Shows the people to invite, or the search results during a search. The search field is sticky. */
export function CreateZuravaSearchList({ googleEmail }: { googleEmail: string }) {
  const { userDisable, controlUserDisable } = useContext(CreateZuravaContext);
  const invited = useAppSelector(getUsersSameDomainState);
  const found = useAppSelector(getUserFoundState);
  const search = useCollaboratorSearch();

  const renderPerson = (person: FoundUser) => {
    const { _id, email } = person;
    // The context stores exceptions, so people are ticked by default. With `userDisable` = ['b'],
    // person a is ticked and b isn't, and a newly added person needs no entry.
    if (!search.isSearching) {
      const toggle = () => controlUserDisable(_id);
      return <InvitedPerson person={person} isTicked={!userDisable.includes(_id)} onPress={toggle} />;
    }
    // Google contacts have no user ID, so compare emails as well.
    const isAdded = invited.some((other) => other._id === _id || other.email === email);
    // Someone already invited still appears in the results, but the row is told so through
    // `isAdded`.
    return <FoundPerson person={person} isAdded={isAdded} onPress={() => search.pick(person)} />;
  };

  // The sticky index is 1 because the list header takes index 0 and the search item is always
  // first in the data. Its constant key keeps the field mounted when the people below are swapped,
  // so it doesn't lose focus as a search begins. With 'handled', a tap on a row works while the
  // keyboard is open, instead of only closing it.
  return (
    <FlatList<FoundUser | typeof SEARCH>
      style={styles.list}
      data={[SEARCH, ...(search.isSearching ? found : invited)]}
      keyExtractor={(item) => (item === SEARCH ? item : item._id)}
      ListHeaderComponent={<Introduction googleEmail={googleEmail} />}
      stickyHeaderIndices={[1]}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
      renderItem={({ item }) => (item === SEARCH ? <SearchField search={search} /> : renderPerson(item))}
    />
  );
}

/**
 * The search field needs its own background, because it sticks to the top and the rows scroll
 * behind it.
 */
const styles = StyleSheet.create({
  list: { flex: 1 },
  line: { marginTop: 8 },
  search: { paddingTop: 16, paddingBottom: 8, backgroundColor: Colors.WHITE },
  caption: { marginBottom: 8 },
});
