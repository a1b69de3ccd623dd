/*
 * Handles a Google Drive link whose credentials carry another email than the signed-in user's. The
 * route parameters bring the document id and those credentials. Confirming first resets the home
 * tab and the animation data, then signs out, and the callback given to useAccountSwitch signs in
 * with the Drive credentials and the same document id. Declining opens the home route and leaves
 * the current session as it is.
 */
import type { RouteProp } from '@react-navigation/native';
import { useContext } from 'react';
import { getCurrentUserEmail } from '@/state/authentication/authenticationSelectors';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { setTab } from '@/state/home/homeSlice';
import { RouteName } from '@/state/navigation/routeName';
import type { CredentialsFromOpenGoogle } from '@/state/records';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { ErrorContainer } from '@/ui/components/ErrorContainer';
import { Text } from '@/ui/components/Text';
import { StaticContext } from '@/ui/globalContext';
import { ImageAssets } from '@/ui/images/imageAssets';
import { openFromOutside } from '@/ui/openFromOutside';
import { signInFromDrive } from './signInFromDrive';
import { useAccountSwitch } from './useAccountSwitch';

interface Params {
  documentId: string;
  credentialsFromOpenGoogleData: CredentialsFromOpenGoogle;
}

/** Shown if a link from Google Drive belongs to another account than the current one. */
export function WrongAccount({ route }: { route: RouteProp<{ wrong_account: Params }> }) {
  const { documentId, credentialsFromOpenGoogleData: credentials } = route.params;
  const dispatch = useAppDispatch();
  const email = useAppSelector(getCurrentUserEmail);
  const { resetAnimationData } = useContext(StaticContext);
  const signOut = useAccountSwitch(() => signInFromDrive(credentials, documentId));

  // The tab and animation resets are dispatched before signing out, so the next account doesn't
  // start with the tab that this one had selected.
  const switchAccount = () => {
    dispatch(setTab(DocumentFilterTypes.MyDocument));
    resetAnimationData();
    signOut();
  };

  // JSX drops whitespace next to line breaks, so the spaces around the email and the button name
  // have to be inside the strings or on the same line as the text. Otherwise the words would run
  // together.
  const detail = (
    <Text center gray>
      You are currently logged in as
      <Text type="body2_medium">{` ${email} `}</Text>
      {'but this document belongs to another Google account.\nTap'}
      <Text type="body2_medium"> Switch account </Text>
      to continue viewing the document with the correct account.
    </Text>
  );
  return (
    <ErrorContainer
      imgSrc={ImageAssets.WRONG_ACCOUNT}
      title="Wrong account"
      detail={detail}
      btnPrimaryLabel="Switch account"
      onPrimaryPress={switchAccount}
      onSecondaryPress={() => openFromOutside(RouteName.HOME)}
    />
  );
}
