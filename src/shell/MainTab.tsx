/*
 * Defines the two main tabs and replaces the default bar with `BottomTabBar`. The bar is decided
 * anew from the navigator's state, so opening a screen in the nested stack can hide it.
 */
import { type BottomTabBarProps, createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { getFocusedRouteNameFromRoute } from '@react-navigation/native';
import { Setting } from '@/profile/SettingScreen';
import { RouteName } from '@/state/navigation/routeName';
import { BottomTabBar } from './BottomTabBar';
import { HomeStack } from './HomeStack';
import { ScreenFrame } from './ScreenFrame';

const Tab = createBottomTabNavigator();

/** The folder grid needs the full height. */
const isTabBarHidden = ({ routes, index }: BottomTabBarProps['state']) =>
  getFocusedRouteNameFromRoute(routes[index]) === RouteName.ALL_FOLDER;

/**
 * With `initialRoute`, going back from the settings leads to the documents before it leaves the
 * tabs.
 */
export const MainTab = () => (
  <Tab.Navigator
    backBehavior="initialRoute"
    screenOptions={{ headerShown: false }}
    screenLayout={({ children }) => <ScreenFrame>{children}</ScreenFrame>}
    tabBar={(props) => (isTabBarHidden(props.state) ? null : <BottomTabBar {...props} />)}
  >
    <Tab.Screen name={RouteName.DOCUMENTS_TAB} component={HomeStack} />
    <Tab.Screen name={RouteName.SETTINGS_TAB} component={Setting} />
  </Tab.Navigator>
);
