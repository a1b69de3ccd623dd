import type { NavigationAction, ParamListBase, Router, StackNavigationState } from '@react-navigation/native';
import { createStackNavigator, type StackNavigationOptions } from '@react-navigation/stack';
import { randomId } from '@/platform/basics/randomId';
import { isBrowser, isIOS } from '@/platform/platformInfo';
import { isMotionReduced } from '@/platform/screen/reducedMotion';
import { hasTransitions } from '@/platform/screen/screenTransitions';
import { CoveredScreens } from '@/platform/webViews/CoveredScreens';
import type { RouteEntry } from './routes';
import { ScreenFrame } from './ScreenFrame';

const Stack = createStackNavigator();

// Set explicitly, because the navigator's default in browsers is no animation.
const movement = isIOS ? 'slide_from_right' : 'fade_from_right';

const atOnce = { animation: 'timing', config: { duration: 0 } } as const;

const screenOptions = (): StackNavigationOptions => ({
  headerShown: false,
  animation: hasTransitions ? movement : 'none',
  // Phones would remove covered screens if there were no animation, and with them the web view of an open document.
  transitionSpec: isMotionReduced() ? { open: atOnce, close: atOnce } : undefined,
  // Limits the card to the window's height. Otherwise, browsers would scroll the page instead of the list.
  cardStyle: { flex: 1 },
});

type StackRouter<Action extends NavigationAction> = Router<StackNavigationState<ParamListBase>, Action>;

/**
 * Adds the new stack's first screen below a document that stays open during sign-in or sign-out. The user can then go
 * back to it, and pending links are followed there.
 */
const keepFirstRoute = <Action extends NavigationAction>(
  original: StackRouter<Action>,
): Pick<StackRouter<Action>, 'getStateForRouteNamesChange'> => ({
  getStateForRouteNamesChange(state, options) {
    const next = original.getStateForRouteNamesChange(state, options);
    const [name] = options.routeNames;
    if (next.routes.some((route) => route.name === name)) return next;
    const first = { key: `${name}-${randomId()}`, name, params: options.routeParamList[name] };
    return { ...next, routes: [first, ...next.routes], index: next.index + 1 };
  },
});

/** The first route is the initial one. */
export const RouteStack = ({ routes }: { routes: RouteEntry[] }) => (
  <CoveredScreens>
    <Stack.Navigator
      initialRouteName={routes[0]?.name}
      screenOptions={screenOptions}
      // An iPhone only starts a web view that is part of its window, so the prepared viewer must not be detached.
      detachInactiveScreens={isBrowser || !isIOS}
      UNSTABLE_router={keepFirstRoute}
      screenLayout={({ children }) => <ScreenFrame>{children}</ScreenFrame>}
    >
      {routes.map((route) => (
        <Stack.Screen key={route.name} {...route} />
      ))}
    </Stack.Navigator>
  </CoveredScreens>
);
