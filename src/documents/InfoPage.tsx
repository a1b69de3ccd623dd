/*
 * Provides the layout for pages that list facts: a header, a scrolling body, and rows of label and
 * value. `InfoPage` shows a spinner until `isLoading` is false and then mounts its children inside
 * `FadeIn`, so the fade starts when the content appears and not when the page opens. `InfoRow` and
 * `LocationLabel` are the pieces that callers put inside.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { Animated, ScrollView, StyleSheet, View } from 'react-native';
import { TavixLoadingIcon } from '@/ui/components/Loading';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import { animationDuration, nativeDriver } from '@/ui/theme/motion';

interface InfoRowProps {
  label: string;
  /**
   * A string is wrapped in `Text` by the row. Other nodes are placed in a plain view as they are,
   * so numbers have to be passed as strings, since React Native allows no bare text there.
   */
  children: ReactNode;
  hasDivider?: boolean;
  /**
   * Aligns label and value at the top instead of the middle, so the label stays beside the first
   * line of a value that wraps.
   */
  isTall?: boolean;
}

export const InfoRow = ({ label, children, hasDivider, isTall }: InfoRowProps) => (
  <View style={[styles.fact, isTall && styles.tall, hasDivider && styles.divided]}>
    <Text gray style={styles.label}>
      {label}
    </Text>
    <View style={styles.value}>{typeof children === 'string' ? <Text>{children}</Text> : children}</View>
  </View>
);

interface LocationLabelProps {
  name?: string;
  icon: 'location-personal' | 'location-org' | 'location-team';
}

/**
 * The name may shrink and takes up to two lines, so a long one stays within the value column and
 * leaves the icon its room.
 */
export const LocationLabel = ({ name, icon }: LocationLabelProps) => (
  <View style={styles.location}>
    <Icon name={icon} color={Colors.PRIMARY} />
    <Text numberOfLines={2} style={styles.locationName}>
      {name}
    </Text>
  </View>
);

/**
 * Fades its children in once per mount. The initializer function creates the animated value on the
 * first render and state keeps it, so later renders neither reset the opacity nor start the effect
 * again.
 */
function FadeIn({ children }: { children: ReactNode }) {
  const [opacity] = useState(() => new Animated.Value(0));
  useEffect(() => {
    Animated.timing(opacity, { toValue: 1, duration: animationDuration(150), useNativeDriver: nativeDriver }).start();
  }, [opacity]);
  return <Animated.View style={{ opacity }}>{children}</Animated.View>;
}

interface InfoPageProps {
  title: string;
  isLoading: boolean;
  children: ReactNode;
}

/**
 * Children are unmounted while `isLoading` is true. If it turns true again later, they lose their
 * local state and fade in anew.
 */
export const InfoPage = ({ title, isLoading, children }: InfoPageProps) => (
  <View style={styles.page}>
    <TavixHeader title={title} />
    <ScrollView contentContainerStyle={styles.content}>
      {isLoading ? (
        <View style={styles.loading}>
          <TavixLoadingIcon style={styles.loadingIcon} />
        </View>
      ) : (
        <FadeIn>{children}</FadeIn>
      )}
    </ScrollView>
  </View>
);

/**
 * The widths of label and value add up to 100%, so change them together.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.WHITE },
  content: { paddingHorizontal: 24, paddingTop: 8, paddingBottom: 24 },
  loading: { alignItems: 'center', paddingTop: 16 },
  loadingIcon: { width: 24, height: 24 },
  fact: { flexDirection: 'row', alignItems: 'center', minHeight: 48, paddingVertical: 12 },
  tall: { alignItems: 'flex-start' },
  divided: { borderBottomWidth: 1, borderBottomColor: Colors.NEUTRAL_20 },
  label: { width: '45%' },
  value: { width: '55%' },
  location: { flexDirection: 'row', alignItems: 'center' },
  locationName: { flexShrink: 1, minWidth: 0, marginLeft: 8 },
});
