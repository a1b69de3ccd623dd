/*
 * Explains to a signed-in user that the current account can't open the link's target, and decides
 * what happens to that link. Switching accounts turns the payload in DeepLinkContext into a
 * pending link, while leaving discards it. The fromFlow route parameter chooses between the page
 * that offers both ways out and a shorter one that offers just the second.
 */
import type { RouteProp } from '@react-navigation/native';
import { useContext } from 'react';
import { getCurrentUserEmail } from '@/state/authentication/authenticationSelectors';
import { useGoBack } from '@/state/navigation/useScreenKey';
import { useAppSelector } from '@/state/storeHooks';
import { ErrorContainer } from '@/ui/components/ErrorContainer';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { useSwallowBackKey } from '@/ui/useSwallowBackKey';
import { DeepLinkContext } from './DeepLinkProvider';
import { toPendingLink } from './deepLinks';
import { useAccountSwitch } from './useAccountSwitch';

export const UnauthorizedFromFlow = { DEEP_LINK: 'deep_link' } as const;

interface Params {
  fromFlow?: (typeof UnauthorizedFromFlow)[keyof typeof UnauthorizedFromFlow];
}

/** Shown if the user has no access to a Zurava or team. */
export function UnauthorizedZurava({ route }: { route: RouteProp<{ unauthorized_zurava: Params | undefined }> }) {
  const email = useAppSelector(getCurrentUserEmail);
  const { payloadDeeplink, removePayload, addDeepLink } = useContext(DeepLinkContext);
  const goBack = useGoBack();
  useSwallowBackKey();

  // Keep the link for the next account that signs in.
  const useAnotherAccount = useAccountSwitch(() => {
    // The pending link holds the route name and its parameters, so running its action later opens
    // the same target. Without a payload, the switch goes ahead with nothing to resume.
    if (payloadDeeplink) addDeepLink(toPendingLink(payloadDeeplink));
  });
  const leave = () => {
    goBack();
    removePayload();
  };

  // Route parameters may be undefined, and that case also gets the short page, which has no title,
  // email or account switch.
  if (route.params?.fromFlow !== UnauthorizedFromFlow.DEEP_LINK) {
    return (
      <ErrorContainer
        imgSrc={ImageAssets.DOCUMENT_BLOCKED}
        btnPrimaryLabel="Go to Document list"
        onPrimaryPress={leave}
      />
    );
  }
  const detail = (
    <Text center gray>
      {'You have logged in with email\n'}
      <Text type="body2">{email}</Text>
      {'\nWant access? Please switch to the authorized account.'}
    </Text>
  );
  return (
    <ErrorContainer
      imgSrc={ImageAssets.DOCUMENT_BLOCKED}
      title="You need permission to access"
      detail={detail}
      onPrimaryPress={useAnotherAccount}
      onSecondaryPress={leave}
    />
  );
}
