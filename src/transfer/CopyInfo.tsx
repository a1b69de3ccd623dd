/*
 * Shows an info icon that opens a tip about what a copy includes. One flag controls the tip: a
 * press on the icon sets it, and the close button, the popover's own close request or a timer
 * clears it.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, type View } from 'react-native';
import { Popover } from '@/ui/components/Popover';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';

/**
 * In milliseconds, counted from when the tip appears.
 */
const TIP_DURATION = 3000;

export function CopyInfo() {
  const icon = useRef<View>(null);
  const [isVisible, setIsVisible] = useState(false);
  const hide = () => setIsVisible(false);
  useEffect(() => {
    if (!isVisible) return;
    const timer = setTimeout(() => setIsVisible(false), TIP_DURATION);
    // Closing the tip early cancels its timer. Otherwise a tip closed after 1 second and reopened
    // after 2 would vanish at 3 seconds, through the first timer, instead of at 5.
    return () => clearTimeout(timer);
  }, [isVisible]);
  return (
    <>
      <ScaleTouchable ref={icon} onPress={() => setIsVisible(true)} accessibilityLabel="What is copied">
        <Icon name="basic-info" size={22} color={Colors.NEUTRAL_50} />
      </ScaleTouchable>
      <Popover
        isVisible={isVisible}
        onClose={hide}
        anchor={icon}
        arrow={{ width: 16, height: 8, color: Colors.NEUTRAL }}
        style={styles.tip}
        accessibilityLabel="What is copied"
      >
        <Text type="caption" color={Colors.WHITE} style={styles.tipText}>
          Annotations, page manipulations and comments will be copied.
        </Text>
        <ScaleTouchable onPress={hide} accessibilityLabel="Hide">
          <Icon name="basic-close" size={16} color={Colors.WHITE} />
        </ScaleTouchable>
      </Popover>
    </>
  );
}

const styles = StyleSheet.create({
  tip: { flexDirection: 'row', alignItems: 'flex-start', width: 255, padding: 12, backgroundColor: Colors.NEUTRAL },
  tipText: { flex: 1, marginRight: 8 },
});
