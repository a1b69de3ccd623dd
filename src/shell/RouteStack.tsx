import type { NavigationAction, ParamListBase, Router, StackNavigationState } from '@react-navigation/native';
import { createStackNavigator, type StackNavigationOptions } from '@react-navigation/stack';
import { isIOS } from '@/platform/platformInfo';
import { randomId } from '@/platform/randomId';
import { isMotionReduced } from '@/platform/reducedMotion';
import { hasTransitions } from '@/platform/screenTransitions';
import type { RouteEntry } from './routes';
import { ScreenFrame } from './ScreenFrame';

const Stack = createStackNavigator();

// Named, since the navigator moves nothing in a browser by default.
const movement = isIOS ? 'slide_from_right' : 'fade_from_right';

const screenOptions = (): StackNavigationOptions => ({
  headerShown: false,
  animation: hasTransitions && !isMotionReduced() ? movement : 'none',
  // As high as the window: else the browser's page would scroll in place of the screen's list.
  cardStyle: { flex: 1 },
});

type StackRouter<Action extends NavigationAction> = Router<StackNavigationState<ParamListBase>, Action>;

/**
 * A document that stays open through a sign-in or sign-out then lies above the new stack's first screen: waiting links lead
 * on from there, and so does the way back.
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

/** A stack that starts at the first of its routes. */
export const RouteStack = ({ routes }: { routes: RouteEntry[] }) => (
  <Stack.Navigator
    initialRouteName={routes[0]?.name}
    screenOptions={screenOptions}
    UNSTABLE_router={keepFirstRoute}
    screenLayout={({ children }) => <ScreenFrame>{children}</ScreenFrame>}
  >
    {routes.map((route) => (
      <Stack.Screen key={route.name} {...route} />
    ))}
  </Stack.Navigator>
);
