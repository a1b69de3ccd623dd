import { type GestureResponderEvent, TouchableOpacity, type TouchableOpacityProps, View } from 'react-native';

type Slop = TouchableOpacityProps['hitSlop'];

/**
 * Only controls smaller than this get a larger touch area. Around wider ones it could reach beyond the window and make
 * the page scrollable.
 */
const SMALL = 120;

const outside = (distance: number) => `calc(-1 * clamp(0px, ${SMALL}px - 100%, ${distance}px))` as `${number}%`;

const reach = (slop: Slop) => {
  const {
    top = 0,
    bottom = 0,
    left = 0,
    right = 0,
  } = typeof slop === 'number' ? { top: slop, bottom: slop, left: slop, right: slop } : (slop ?? {});
  return {
    position: 'absolute',
    top: outside(top),
    bottom: outside(bottom),
    left: outside(left),
    right: outside(right),
  } as const;
};

function describe({ accessibilityRole, accessibilityState = {} }: TouchableOpacityProps) {
  const { selected, checked, expanded, busy, disabled } = accessibilityState;
  return {
    [accessibilityRole === 'tab' ? 'aria-selected' : 'aria-pressed']: selected,
    'aria-checked': checked,
    'aria-expanded': expanded,
    'aria-busy': busy,
    'aria-disabled': disabled,
  };
}

const LONG_PRESS_DELAY_MS = 500;
let pressedAt = 0;
window.addEventListener('pointerdown', ({ timeStamp }) => (pressedAt = timeStamp), { capture: true });

/** Measures the press by its event timestamps: on a busy page, React Native's long-press timer starts too late. */
const pressByLength = ({ onPress, onLongPress }: TouchableOpacityProps) =>
  onLongPress &&
  ((event: GestureResponderEvent) => {
    const { detail, timeStamp } = event.nativeEvent as unknown as MouseEvent;
    // `detail` is 0 for clicks by keyboard.
    const isLong = detail > 0 && timeStamp - pressedAt >= LONG_PRESS_DELAY_MS;
    (isLong ? onLongPress : onPress)?.(event);
  });

/** Adds `hitSlop` and `accessibilityState`, which React Native for Web doesn't support. */
export const Touchable = ({ hitSlop, accessibilityState, children, ...rest }: TouchableOpacityProps) => (
  <TouchableOpacity
    {...describe({ ...rest, accessibilityState })}
    {...rest}
    onPress={pressByLength(rest) ?? rest.onPress}
  >
    {!!hitSlop && !rest.disabled && <View style={reach(hitSlop)} />}
    {children}
  </TouchableOpacity>
);
