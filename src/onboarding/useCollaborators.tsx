/*
 * Holds the logic of the invite step in three hooks: one fills the list of people, one searches
 * for a person by address, and one leaves the step. They meet in the store's same-domain list,
 * where a picked person is put first and which is emptied when the user skips. The people found by
 * a search are kept apart from it and are cleared when the search ends.
 */
import { useContext, useEffect, useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { GoogleService } from '@/cloud/googleService';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { getDomainFromEmail, isEmailAddress } from '@/services/texts/textHelpers';
import { i18n } from '@/services/translations/i18n';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { findUserShare, setListUserFound } from '@/state/document/documentSlice';
import { getUsersSameDomainState } from '@/state/organization/organizationSelectors';
import { getGoogleContacts, getUsersSameDomain, setUsersSameDomain } from '@/state/organization/organizationSlice';
import type { FoundUser } from '@/state/records';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { ImageAssets } from '@/ui/images/imageAssets';
import { CreateZuravaContext, ProcessBarCreateZuravaType } from './createZuravaContext';
import { suggestOpenZurava } from './suggestOpenZurava';

/**
 * In milliseconds. Every change of the text restarts the wait, so an address typed without longer
 * pauses causes one request, not one per letter.
 */
const SEARCH_DELAY = 500;

/**
 * Takes the sign-in as a callback so that its button can restart the attempt that failed. If that
 * fails too, the dialog comes up again.
 */
const promptForContacts = (signInAgain: () => void) =>
  ConfirmModalService.show({
    image: ImageAssets.TOAST_ERROR,
    title: i18n.t('searchUserCreateZurava.modalReSignInAndEnableGoogleContact.title'),
    content: i18n.t('searchUserCreateZurava.modalReSignInAndEnableGoogleContact.content'),
    labelButtonYes: i18n.t('searchUserCreateZurava.modalReSignInAndEnableGoogleContact.btnReSignIn'),
    labelButtonNo: i18n.t('searchUserCreateZurava.modalReSignInAndEnableGoogleContact.btnCancel'),
    onPressYes: signInAgain,
  });

/** Fills the invite list with the user's colleagues or Google contacts. */
export function useInviteList() {
  const dispatch = useAppDispatch();
  const { isPopularDomain } = useAppSelector(getCurrentUser);
  const [isListShown, setIsListShown] = useState(false);
  const [googleEmail, setGoogleEmail] = useState('');

  // The list is shown only after the contacts have arrived. If the sign-in yields no access token,
  // nothing is requested and the user can still choose either way.
  const connectWithGoogle = async () => {
    const account = await GoogleService.signInGoogleWithContactPermission();
    if (account?.email) setGoogleEmail((known) => known || account.email);
    if (!account?.accessToken) return;
    dispatch(
      getGoogleContacts({
        accessToken: account.accessToken,
        callbackSuccess: () => setIsListShown(true),
        callbackFailure: () => void promptForContacts(() => void connectWithGoogle()),
      }),
    );
  };

  // On a popular domain no colleagues are requested, and the list opens with whatever the store
  // already holds.
  const skipGoogle = () => {
    if (!isPopularDomain) dispatch(getUsersSameDomain());
    setIsListShown(true);
  };

  return { isListShown, googleEmail, connectWithGoogle, skipGoogle };
}

/** Searches for people by their full email address. */
export function useCollaboratorSearch() {
  const dispatch = useAppDispatch();
  const people = useAppSelector(getUsersSameDomainState);
  const [keyword, setKeyword] = useState('');
  const [isSearching, setIsSearching] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Cancels a waiting search when the screen unmounts, so that it isn't sent afterwards.
  useEffect(() => () => clearTimeout(timer.current), []);

  // The timer must be stopped as well, or a waiting search would still be sent after the results
  // have been cleared.
  const end = () => {
    clearTimeout(timer.current);
    setKeyword('');
    Keyboard.dismiss();
    setIsSearching(false);
    dispatch(setListUserFound({ userFound: [] }));
  };

  return {
    keyword,
    isSearching,
    end,
    begin: () => setIsSearching(true),
    // Leaving the field closes the search only if nothing has been typed. Otherwise the text and
    // the results stay visible.
    leave: () => keyword || setIsSearching(false),
    type(text: string) {
      setKeyword(text);
      clearTimeout(timer.current);
      timer.current = setTimeout(() => {
        // Surrounding spaces are ignored, and incomplete input such as "ann@" sends no request.
        const searchKey = text.trim();
        if (isEmailAddress(searchKey)) dispatch(findUserShare({ searchKey, targetType: 'ORGANIZATION_CREATION' }));
      }, SEARCH_DELAY);
    },
    pick(person: FoundUser) {
      end();
      dispatch(setUsersSameDomain([person, ...people]));
    },
  };
}

/** Returns the actions to continue from the invite list. */
export function useInviteStep() {
  const dispatch = useAppDispatch();
  const { setProcess } = useContext(CreateZuravaContext);
  const { email } = useAppSelector(getCurrentUser);
  const finish = () => setProcess(ProcessBarCreateZuravaType.FINISH);
  const skip = () =>
    suggestOpenZurava(getDomainFromEmail(email), {
      // The people to invite are read from this list when the Zurava is created, so emptying it
      // makes sure that skipping invites nobody.
      onPressNo() {
        finish();
        dispatch(setUsersSameDomain([]));
      },
    });
  return { invite: finish, skip };
}
