import { createStackNavigator } from '@react-navigation/stack';
import { hasTransitions } from '@/platform/screenTransitions';
import { RouteName } from '@/state/navigation/routeName';
import { Home } from './HomeScreen';

const Stack = createStackNavigator();

const screenOptions = { headerShown: false, animation: hasTransitions ? undefined : ('none' as const) };

/** What the Documents tab holds: its screens keep the tab bar. */
export const HomeStack = () => (
  <Stack.Navigator screenOptions={screenOptions}>
    <Stack.Screen name={RouteName.DOCUMENT} component={Home} />
  </Stack.Navigator>
);
