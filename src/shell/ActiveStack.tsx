/*
 * Picks the set of routes that fits the session and passes it to a single `RouteStack`. The
 * required update, access token and current user come from the store, so a change to one of them
 * can swap the routes without remounting the navigator. The session hooks run beside it, inside
 * the navigation container.
 */
import { useEffect } from 'react';
import { UpdateApp } from '@/gates/UpdateAppScreen';
import { getAppLoadingState, getRequiredUpdateState } from '@/state/app/appSelectors';
import { getAccessToken, getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { LocalStorageService } from '@/state/localStorageService';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';
import { Loading } from '@/ui/components/Loading';
import { sessionHooks } from './appHooks';
import { chooseStack, type StackName } from './chooseStack';
import { MainTab } from './MainTab';
import { RunningHooks } from './Mounted';
import { RouteStack } from './RouteStack';
import { GlobalRoute, NewSignUpRoute, type RouteEntry, SignedInRoute, SignedOutRoute } from './routes';

const home: RouteEntry = { name: RouteName.HOME, component: MainTab };

/**
 * The order matters: `RouteStack` opens the first route initially and puts it below a document
 * that stays open when the routes change. Routes listed in two stacks, such as those in
 * `GlobalRoute`, can survive the switch between them.
 */
const stacks: Record<StackName, RouteEntry[]> = {
  update: [{ name: RouteName.UPDATE_APP, component: UpdateApp }],
  signedOut: [...SignedOutRoute, ...GlobalRoute],
  signedIn: [home, ...SignedInRoute, ...GlobalRoute],
  onboarding: [...NewSignUpRoute, ...SignedInRoute, ...GlobalRoute],
};

function useStackName() {
  const requiredUpdate = useAppSelector(getRequiredUpdateState);
  const accessToken = useAppSelector(getAccessToken);
  const currentUser = useAppSelector(getCurrentUser);
  return chooseStack({ requiredUpdate, accessToken, currentUser });
}

/**
 * A single navigator whose routes change with the session. Screens that exist before and after, such as an open
 * document, stay open during sign-in and sign-out.
 */
export function ActiveStack() {
  const isLoading = useAppSelector(getAppLoadingState);
  const stackName = useStackName();

  useEffect(() => LocalStorageService.removeRedactionMode(), []);

  // The loading indicator is a sibling of the stack, not a replacement, so open screens keep their
  // state while it shows.
  return (
    <>
      <RunningHooks hooks={sessionHooks} />
      {isLoading && <Loading useModalWrapper />}
      <RouteStack routes={stacks[stackName]} />
    </>
  );
}
