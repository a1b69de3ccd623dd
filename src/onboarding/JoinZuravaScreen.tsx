/*
 * Shows the Zuravas that the user could join as a scrolling list of cards, under a fixed header
 * and above a fixed button for creating one. The data and all actions come from useJoinZurava, so
 * this code only does layout and the scroll effect. The list feeds its scroll offset to
 * useHeaderShadow, whose animated style goes back to the header.
 */
import { useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Button } from '@/ui/components/Button';
import { FailedList } from '@/ui/components/FailedList';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';
import { useSwallowBackKey } from '@/ui/useSwallowBackKey';
import { useJoinZurava } from './useJoinZurava';
import { ZuravaCard } from './ZuravaCard';

/** Scroll distance over which the header's shadow appears. */
const SHADOW_SCROLL_DISTANCE = 5;

function useHeaderShadow() {
  // Kept in state so that one Animated.Value survives re-renders. A new value on each render would
  // lose the scroll offset.
  const [scroll] = useState(() => new Animated.Value(0));
  // Maps the offset to a style value in proportion: rise(4) gives 2 at an offset of 2.5 and 4 from
  // 5 onwards. Clamping also keeps it at 0 when the list is pulled below its top.
  const rise = (to: number) =>
    scroll.interpolate({ inputRange: [0, SHADOW_SCROLL_DISTANCE], outputRange: [0, to], extrapolate: 'clamp' });
  // Writes the y offset of each scroll event into the value, from which both styles follow without
  // setting React state.
  const onScroll = Animated.event([{ nativeEvent: { contentOffset: { y: scroll } } }], { useNativeDriver: false });
  return { onScroll, style: { shadowOpacity: rise(0.15), elevation: rise(4) } };
}

/** Lets new users join a Zurava or create their own. */
export function JoinZurava() {
  // An empty list offers a retry only while loadAgain is set; otherwise just the introduction is
  // shown.
  const { suggestions, loadAgain, choose, create } = useJoinZurava();
  const { bottom } = useSafeAreaInsets();
  const header = useHeaderShadow();
  useSwallowBackKey();

  return (
    <View style={styles.page}>
      <Animated.View style={[styles.header, header.style]}>
        <TavixHeader
          enableGoBack={false}
          titleCenter
          title="Get started by joining your team"
          titleType="body2_medium"
        />
      </Animated.View>
      <Animated.FlatList
        data={suggestions}
        keyExtractor={({ _id }) => _id}
        onScroll={header.onScroll}
        scrollEventThrottle={16}
        contentContainerStyle={styles.list}
        ListHeaderComponent={
          <Text gray>
            Join your team's Zurava to collaborate on docs and projects. It's faster, reduces back and forth and more
            secure - and it's free to join.
          </Text>
        }
        ListEmptyComponent={loadAgain && <FailedList onRetry={loadAgain} />}
        renderItem={({ item }) => <ZuravaCard zurava={item} onPress={() => choose(item)} />}
      />
      <Button
        type="secondary"
        icon="add"
        label="Create a new Zurava"
        onPress={create}
        style={[styles.create, { marginBottom: bottom + 16 }]}
      />
    </View>
  );
}

/**
 * The header comes before the list in the tree, so without its zIndex the list would be painted
 * over the shadow.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.WHITE },
  header: {
    zIndex: 1,
    backgroundColor: Colors.WHITE,
    shadowColor: Colors.SECONDARY_100,
    shadowOffset: { width: 0, height: 2 },
    shadowRadius: 4,
  },
  list: { paddingHorizontal: 24, paddingTop: 8, paddingBottom: 24 },
  create: { marginHorizontal: 24, marginTop: 16 },
});
