import { createStackNavigator, type StackNavigationOptions } from '@react-navigation/stack';
import { isIOS } from '@/platform/platformFacts';
import { isMotionReduced } from '@/platform/reducedMotion';
import { hasTransitions } from '@/platform/screenTransitions';
import type { RouteEntry } from './routes';

const Stack = createStackNavigator();

// Named, since the navigator moves nothing in a browser by default.
const movement = isIOS ? 'slide_from_right' : 'fade_from_right';

const screenOptions = (): StackNavigationOptions => ({
  headerShown: false,
  animation: hasTransitions && !isMotionReduced() ? movement : 'none',
  // As high as the window: else the browser's page would scroll in place of the screen's list.
  cardStyle: { flex: 1 },
});

/** A stack that starts at the first of its routes. */
export const RouteStack = ({ routes }: { routes: RouteEntry[] }) => (
  <Stack.Navigator initialRouteName={routes[0]?.name} screenOptions={screenOptions}>
    {routes.map((route) => (
      <Stack.Screen key={route.name} {...route} />
    ))}
  </Stack.Navigator>
);
