import { type BottomTabBarProps, createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { getFocusedRouteNameFromRoute, useIsFocused } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { isBrowser } from '@/platform/platformFacts';
import { Setting } from '@/profile/SettingScreen';
import { RouteName } from '@/state/navigation/routeName';
import { BottomTabBar } from './BottomTabBar';
import { HomeStack } from './HomeStack';

const Tab = createBottomTabNavigator();

/** The folder grid takes the whole height. */
const isTabBarHidden = ({ routes, index }: BottomTabBarProps['state']) =>
  getFocusedRouteNameFromRoute(routes[index]) === RouteName.ALL_FOLDER;

/** The navigator leaves the other tabs lying beneath: out of sight, but not out of the keyboard's way. */
function TabArea({ children }: { children: ReactNode }) {
  const isFocused = useIsFocused();
  const keepOutOfReach = (view: View | null) => {
    if (isBrowser && view) (view as unknown as { inert: boolean }).inert = !isFocused;
  };
  return (
    <View ref={keepOutOfReach} style={styles.area}>
      {children}
    </View>
  );
}

export const MainTab = () => (
  <Tab.Navigator
    backBehavior="initialRoute"
    screenOptions={{ headerShown: false }}
    screenLayout={({ children }) => <TabArea>{children}</TabArea>}
    tabBar={(props) => (isTabBarHidden(props.state) ? null : <BottomTabBar {...props} />)}
  >
    <Tab.Screen name={RouteName.DOCUMENTS_TAB} component={HomeStack} />
    <Tab.Screen name={RouteName.SETTINGS_TAB} component={Setting} />
  </Tab.Navigator>
);

const styles = StyleSheet.create({ area: { flex: 1 } });
