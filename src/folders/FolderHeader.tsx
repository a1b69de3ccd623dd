/*
 * Draws the header of an open folder, which has two faces: the name with back and search buttons,
 * and a single button while documents are being selected. The store's multiple mode picks the face
 * and drives one animated value, from which both opacities are derived. Pressing the selection
 * button empties the selection in the store.
 */
import { useEffect, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { getIsMultipleMode } from '@/state/home/homeSelectors';
import { setSelected } from '@/state/home/homeSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { useGoBack } from '@/state/navigation/useScreenKey';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import { animationDuration, nativeDriver } from '@/ui/theme/motion';

/** Fades out and in whenever the header switches between name and selection. */
function useFade(isSelecting: boolean) {
  // The initialiser runs once, so the same animated value lasts as long as the header. Starting at
  // 0 means that the name is visible first.
  const [selection] = useState(() => new Animated.Value(0));
  useEffect(() => {
    const duration = animationDuration(150);
    // Starting a new animation on the same value stops the one before and goes on from where it
    // stood. A switch back at 0.4 runs from 0.4 to 0, without a jump.
    Animated.timing(selection, { toValue: isSelecting ? 1 : 0, duration, useNativeDriver: nativeDriver }).start();
  }, [selection, isSelecting]);
  // The title mirrors the selection: at 0.25 the title has opacity 0.75.
  return { selection, title: selection.interpolate({ inputRange: [0, 1], outputRange: [1, 0] }) };
}

/** Shows the folder's name, or the button that ends the selection of documents. */
export function FolderHeader({ name }: { name: string }) {
  const goBack = useGoBack();
  const dispatch = useAppDispatch();
  const isMultipleMode = useAppSelector(getIsMultipleMode);
  const opacity = useFade(isMultipleMode);

  // The name bar stays mounted while selecting because it gives the header its height; the
  // selection bar is laid over it. Being transparent does not stop touches or screen readers,
  // hence pointerEvents and aria-hidden.
  const drawBar = () => (
    <View>
      <Animated.View
        aria-hidden={isMultipleMode}
        style={[styles.bar, { opacity: opacity.title, pointerEvents: isMultipleMode ? 'none' : 'auto' }]}
      >
        <ScaleTouchable accessibilityLabel="Back" onPress={goBack} style={styles.back}>
          <Icon name="basic-chevron-left" />
        </ScaleTouchable>
        <Text type="h5" numberOfLines={1} accessibilityRole="header" style={styles.name}>
          {name}
        </Text>
        <ScaleTouchable
          accessibilityLabel="Search"
          hitSlop={10}
          onPress={() => NavigationService.navigate(RouteName.SEARCH_DOCUMENT_FOLDER)}
        >
          <Icon name="basic-search" />
        </ScaleTouchable>
      </Animated.View>
      {isMultipleMode && (
        <Animated.View style={[styles.bar, styles.over, { opacity: opacity.selection }]}>
          <ScaleTouchable accessibilityLabel="Stop selecting" onPress={() => dispatch(setSelected([]))}>
            <Icon name="basic-chevron-left" color={Colors.NEUTRAL_50} />
          </ScaleTouchable>
        </Animated.View>
      )}
    </View>
  );
  return <TavixHeader renderCustomHeader={drawBar} />;
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 24, paddingVertical: 12 },
  over: StyleSheet.absoluteFill,
  back: { marginRight: 8 },
  name: { flex: 1, marginRight: 8 },
});
