/*
 * Draws the app's tab bar from the navigator's state and turns presses into navigation. The routes
 * are split in the middle, and each half takes its title and icon from one entry, whatever its
 * routes are called. Focus is compared by route key, both for the colour and for deciding whether
 * a press has to navigate.
 */
import type { BottomTabBarProps } from '@react-navigation/bottom-tabs';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { RouteName } from '@/state/navigation/routeName';
import { TAB_BAR_HEIGHT } from '@/ui/components/tabBarHeight';
import { Colors } from '@/ui/theme/colors';
import { Shadows } from '@/ui/theme/shadows';
import { BOTTOM_TAB_BAR_DATA } from './bottomTabBarData';
import { TabBarItem } from './TabBarItem';

type Props = Pick<BottomTabBarProps, 'state' | 'navigation'>;

/** The routes in each half share an icon and a title. The upload button floats above the bar. */
export function BottomTabBar({ state, navigation }: Props) {
  const { t } = useTranslation();
  // With two routes the middle is 1, so the halves are `slice(0, 1)` and `slice(1)`. The second
  // has no `to` and therefore runs to the end. A new route shifts the middle, so routes must be
  // added to both halves evenly.
  const middle = state.routes.length / 2;
  const halves = [
    {
      title: t('tabNavigator.documents'),
      icon: BOTTOM_TAB_BAR_DATA[RouteName.DOCUMENTS_TAB].icon,
      from: 0,
      to: middle,
    },
    { title: t('tabNavigator.settings'), icon: BOTTOM_TAB_BAR_DATA[RouteName.SETTINGS_TAB].icon, from: middle },
  ];

  const press = (route: (typeof state.routes)[number]) => {
    // A custom tab bar has to emit this event itself. It is sent for the focused tab too, since a
    // nested stack listens for it to return to its first screen.
    const event = navigation.emit({ type: 'tabPress', target: route.key, canPreventDefault: true });
    const isFocused = state.routes[state.index].key === route.key;
    // A listener can stop the switch with `preventDefault`.
    if (!isFocused && !event.defaultPrevented) navigation.navigate(route.name);
  };

  return (
    <View style={styles.bar} accessibilityRole="tablist">
      {halves.map(({ title, icon, from, to }) => (
        <View key={title} style={styles.half}>
          {state.routes.slice(from, to).map((route) => {
            const isFocused = state.routes[state.index].key === route.key;
            const color = isFocused ? Colors.SECONDARY_90 : Colors.NEUTRAL_30;
            return (
              <TabBarItem
                key={route.key}
                icon={icon}
                iconColor={color}
                title={title}
                titleStyle={{ color }}
                isFocused={isFocused}
                onPress={() => press(route)}
              />
            );
          })}
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', height: TAB_BAR_HEIGHT, backgroundColor: Colors.WHITE, ...Shadows.darkShadow },
  half: { flexDirection: 'row', flex: 1, height: 64 },
});
