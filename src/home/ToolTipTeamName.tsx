/*
 * Shows the full team name just below the chip whose measured position is in GlobalContext.
 * Without a position it renders nothing.
 */
import { useContext, useEffect } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { Text } from '@/ui/components/Text';
import { GlobalContext } from '@/ui/globalContext';
import { Colors } from '@/ui/theme/colors';

const DURATION = 3000;
/**
 * Distance from the chip's left edge to the tooltip's left edge, used while the tooltip is in the
 * left half.
 */
const POINTER_OFFSET = 102;

/** Shows the full name of a team that is cut off in its chip. */
export function ToolTipTeamName() {
  const { measureTeamNameInWindow: chip, setMeasureTeamNameInWindow } = useContext(GlobalContext);

  const window = useWindowDimensions();

  useEffect(() => {
    if (chip) setTimeout(() => setMeasureTeamNameInWindow(undefined), DURATION);
  }, [chip, setMeasureTeamNameInWindow]);

  if (!chip) return null;
  const left = chip.x + POINTER_OFFSET;
  // In a window 400 wide, a chip at x 50 gives left 152, which is under 200 and is used. A chip at
  // x 150 with width 168 gives 252, so the tooltip is aligned to the chip's right edge instead:
  // 400 - 150 - 168 = 82. If the chip extends beyond the screen the result would be negative, and
  // 16 keeps a margin.
  const side = left < window.width / 2 ? { left } : { right: Math.max(16, window.width - chip.x - chip.width) };
  return (
    <View
      accessibilityLiveRegion="polite"
      style={[styles.toolTip, { top: chip.y + chip.height, maxWidth: (window.width * 3) / 5 }, side]}
    >
      <Text type="caption" color={Colors.WHITE} numberOfLines={10}>
        {chip.teamName}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  toolTip: {
    position: 'absolute',
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderRadius: 8,
    backgroundColor: Colors.NEUTRAL_90,
    zIndex: 2,
  },
});
