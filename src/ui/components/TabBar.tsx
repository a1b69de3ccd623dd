/*
 * Renders a row of tabs, either in a fixed strip or, with `canScroll`, in a horizontal list that
 * brings tabs into view. The parent owns the selection: a press calls `onChange`, and the active
 * style follows `selectedValue`. For scrolling, every tab records its position in a ref when it is
 * laid out, and `scrollTo` reads that ref. It therefore does nothing for a tab that has no layout
 * yet.
 */
import { memo, type ReactNode, useContext, useEffect, useRef, useState } from 'react';
import {
  type ColorValue,
  type LayoutChangeEvent,
  ScrollView,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { StaticContext } from '../globalContext';
import { Colors } from '../theme/colors';
import { ScaleTouchable } from './ScaleTouchable';
import { Text } from './Text';

export interface TabEntry<Value extends string | number = string> {
  label: string;
  value: Value;
  /** Replaces the label for screen readers. */
  accessibilityLabel?: string;
  /**
   * The tab stays visible but can't be pressed.
   */
  disable?: boolean;
  /** Relative width with `centerWithAutoScale`. */
  flex?: number;
}

export interface TabContentProps<Value extends string | number = string> {
  textStyle: StyleProp<TextStyle>;
  label: string;
  value: Value;
  isActive: boolean;
}

interface TabBarProps<Value extends string | number = string> {
  data: TabEntry<Value>[];
  selectedValue?: Value;
  onChange?: (value: Value) => void;
  containerStyle?: StyleProp<ViewStyle>;
  /** Gives every tab the same width. */
  center?: boolean;
  /**
   * Shares the row by each entry's `flex`, with 1 as the default.
   */
  centerWithAutoScale?: boolean;
  canScroll?: boolean;
  /** With three tabs in a narrow window, makes the middle one as wide as its text. */
  autoAdjustWidthForSmallScreen?: boolean;
  /**
   * Width to divide among the tabs, instead of the window's. It is capped at the window's width.
   */
  widthProps?: number;
  borderBottomColor?: ColorValue;
  /**
   * Draws a thin line under inactive tabs too.
   */
  showBorderBottomInActive?: boolean;
  /**
   * Replaces the default label, including its shortening and its dimming of disabled tabs.
   */
  customContentText?: (props: TabContentProps<Value>) => ReactNode;
}

const MAX_LABEL_LENGTH = 24;
const SMALL_TAB_WIDTH = 116;
const SCROLLING_MARGIN = 12;
/** Gives the list time to update after a change of workspace. */
const SCROLL_DELAY_MS = 500;

/** Positions of the Documents tab's filters in a Zurava. */
const filterPositions: Partial<Record<string, { position: number; delay: number }>> = {
  [DocumentFilterTypes.MyDocument]: { position: 0, delay: 0 },
  [DocumentFilterTypes.Zurava]: { position: 2, delay: SCROLL_DELAY_MS },
  [DocumentFilterTypes.Team]: { position: 3, delay: SCROLL_DELAY_MS },
};

/**
 * The dots count towards the limit: a label of 30 characters keeps its first 21 and ends up 24
 * long, while one of exactly 24 stays whole.
 */
const shorten = (label: string) =>
  label.length > MAX_LABEL_LENGTH ? `${label.slice(0, MAX_LABEL_LENGTH - 3)}...` : label;

/** Stores the tab's width for the migrated-documents tooltip, which points at it. */
function useTooltipWidth() {
  const { setToolTipMigrationData } = useContext(StaticContext);
  return ({ nativeEvent }: LayoutChangeEvent) =>
    setToolTipMigrationData((data) => ({ ...data, box1: { ...data.box1, width: nativeEvent.layout.width } }));
}

/**
 * Later entries of the returned array override earlier ones, so their order matters: the active
 * line has to follow the inactive one, and the custom colour has to follow both.
 */
function tabStyle<Value extends string | number>(
  props: TabBarProps<Value>,
  index: number,
  isActive: boolean,
  equalWidth: number,
): StyleProp<ViewStyle> {
  const { data, center, centerWithAutoScale, canScroll, showBorderBottomInActive, borderBottomColor } = props;
  const hasLine = isActive || showBorderBottomInActive;
  // With three tabs, a window of 360 gives each (360 - 48) / 3 = 104, which is below 116, so the
  // widths are adjusted. A window of 420 gives 124, and they stay equal.
  const isAdjusted = props.autoAdjustWidthForSmallScreen && equalWidth < SMALL_TAB_WIDTH && data.length === 3;
  const equal = { width: equalWidth, alignItems: 'center' } as const;
  return [
    styles.tab,
    center ? equal : styles.free,
    showBorderBottomInActive && styles.inactiveLine,
    isActive && styles.activeLine,
    hasLine && !!borderBottomColor && { borderBottomColor },
    centerWithAutoScale && { flex: data[index].flex ?? 1, ...equal },
    canScroll && { marginHorizontal: SCROLLING_MARGIN, marginLeft: index === 0 ? 24 : SCROLLING_MARGIN },
    isAdjusted && (index === 1 ? styles.adjustedMiddle : styles.adjustedSide),
  ];
}

const DefaultLabel = ({
  textStyle,
  label,
  isDisabled,
}: {
  textStyle: StyleProp<TextStyle>;
  label: string;
  isDisabled?: boolean;
}) => (
  <Text type="caption" numberOfLines={1} style={[textStyle, isDisabled && styles.disabled]}>
    {shorten(label)}
  </Text>
);

function TabBarView<Value extends string | number = string>(props: TabBarProps<Value>) {
  const { data, selectedValue, onChange, containerStyle, canScroll, widthProps, customContentText } = props;
  const window = useWindowDimensions();
  const equalWidth = (Math.min(widthProps ?? window.width, window.width) - 48) / data.length;
  const list = useRef<ScrollView>(null);
  // The x position of each tab within the scrolled content, by index. It is a ref because a new
  // position doesn't need another render.
  const positions = useRef<number[]>([]);
  // Set when the list first reports its content size, and never reset. Before that, scrolling to a
  // filter would be too early.
  const [isReady, setIsReady] = useState(false);
  const reportTooltipWidth = useTooltipWidth();

  const scrollTo = (index: number) => {
    // Undefined for a tab without a layout, and also for index -1, which `findIndex` returns if no
    // tab is selected.
    const start = positions.current[index];
    // Subtracts the tab's own left margin, so that the margin stays visible. The first tab starts
    // at 24 and scrolls to 0; one that starts at 200 scrolls to 188.
    if (start !== undefined) list.current?.scrollTo({ x: start - (index ? SCROLLING_MARGIN : 24), animated: true });
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: only a new selection moves the list
  useEffect(() => {
    // Only the filters listed above move the list here. Other values have no entry and leave it
    // where it is.
    const filter = filterPositions[String(selectedValue)];
    if (!canScroll || !isReady || !filter) return;
    if (filter.delay) setTimeout(() => scrollTo(filter.position), filter.delay);
    else scrollTo(filter.position);
  }, [isReady, selectedValue]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: after a rotation, the selected tab may be outside
  useEffect(() => {
    // Also runs on mounting, but has no effect as long as no positions are recorded.
    if (canScroll) scrollTo(data.findIndex(({ value }) => value === selectedValue));
  }, [window.width]);

  const tabs = data.map((tab, index) => {
    const isActive = tab.value === selectedValue;
    const textStyle = [styles.label, isActive && styles.activeLabel];
    return (
      <ScaleTouchable
        key={`${tab.label}_${
          // biome-ignore lint/suspicious/noArrayIndexKey: two tabs can have the same label
          index
        }`}
        accessibilityRole="tab"
        accessibilityState={{ selected: isActive, disabled: tab.disable }}
        aria-selected={isActive}
        accessibilityLabel={tab.accessibilityLabel ?? tab.label}
        disabled={tab.disable}
        onPress={() => {
          // Scrolls to the pressed tab right away, without waiting for the parent to change
          // `selectedValue`.
          if (canScroll) scrollTo(index);
          onChange?.(tab.value);
        }}
        onLayout={(event) => {
          positions.current[index] = event.nativeEvent.layout.x;
          if (tab.label === 'My Documents') reportTooltipWidth(event);
        }}
        style={tabStyle(props, index, isActive, equalWidth)}
      >
        {customContentText ? (
          customContentText({ textStyle, label: tab.label, value: tab.value, isActive })
        ) : (
          <DefaultLabel textStyle={textStyle} label={tab.label} isDisabled={tab.disable} />
        )}
      </ScaleTouchable>
    );
  });

  // The fixed strip doesn't attach the `list` ref, which is why the calls of `scrollTo` are tied
  // to `canScroll`.
  if (!canScroll) {
    return (
      <View accessibilityRole="tablist" style={[styles.strip, containerStyle]}>
        {tabs}
      </View>
    );
  }
  return (
    <ScrollView
      ref={list}
      horizontal
      accessibilityRole="tablist"
      showsHorizontalScrollIndicator={false}
      contentContainerStyle={containerStyle}
      onContentSizeChange={() => setIsReady(true)}
      style={styles.scroll}
    >
      {tabs}
    </ScrollView>
  );
}

/**
 * `memo` would lose the type parameter. The cast keeps it, so `onChange` still gets the type of
 * the values in `data`.
 */
export const TabBar = memo(TabBarView) as typeof TabBarView;

const styles = StyleSheet.create({
  strip: { flexDirection: 'row' },
  scroll: { flexGrow: 0 },
  tab: { paddingBottom: 8, paddingHorizontal: 4 },
  free: { marginRight: 12, paddingHorizontal: isTablet() ? 8 : 0 },
  inactiveLine: { borderBottomWidth: 1, borderBottomColor: Colors.NEUTRAL_20 },
  activeLine: { borderBottomWidth: 2, borderBottomColor: Colors.SECONDARY_90 },
  // Not `flex: 0`, because browsers would make the tab zero pixels wide.
  adjustedMiddle: { flexGrow: 0, flexShrink: 0, flexBasis: 'auto', width: 'auto', paddingHorizontal: 0 },
  adjustedSide: { flex: 1, width: 'auto' },
  label: { color: Colors.NEUTRAL_40 },
  activeLabel: { color: Colors.SECONDARY_100 },
  disabled: { opacity: 0.5 },
});
