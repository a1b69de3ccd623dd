import { createStackNavigator, type StackNavigationOptions } from '@react-navigation/stack';
import { hasTransitions } from '@/platform/screenTransitions';
import type { RouteEntry } from './routes';

const Stack = createStackNavigator();

const screenOptions: StackNavigationOptions = {
  headerShown: false,
  animation: hasTransitions ? undefined : 'none',
};

/** A stack that starts at the first of its routes. */
export const RouteStack = ({ routes }: { routes: RouteEntry[] }) => (
  <Stack.Navigator initialRouteName={routes[0]?.name} screenOptions={screenOptions}>
    {routes.map((route) => (
      <Stack.Screen key={route.name} {...route} />
    ))}
  </Stack.Navigator>
);
