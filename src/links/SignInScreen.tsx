import { useEffect } from 'react';
import { SignIn } from '@/session/SignIn';
import { getCurrentScreenState } from '@/state/app/appSelectors';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';
import { OpenViewerService } from '@/viewer/openViewerService';
import { useDeepLinks } from './useDeepLinks';

/** Start screen for signed-out users. It also follows links that need no account. */
export function SignInScreen() {
  const waitingLink = useDeepLinks();
  const isCovered = useAppSelector(getCurrentScreenState) === RouteName.VIEWER;
  // An open document covers this screen, so ask there.
  useEffect(() => {
    if (waitingLink && isCovered) OpenViewerService.signIn();
  }, [waitingLink, isCovered]);
  return <SignIn />;
}
