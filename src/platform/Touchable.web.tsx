/*
 * Draws a `TouchableOpacity` whose touch area and state are put in terms that the browser
 * understands.
 */
import { TouchableOpacity, type TouchableOpacityProps, View } from 'react-native';

type Slop = TouchableOpacityProps['hitSlop'];

const reach = (slop: Slop) => {
  const {
    top = 0,
    bottom = 0,
    left = 0,
    right = 0,
  } = typeof slop === 'number' ? { top: slop, bottom: slop, left: slop, right: slop } : (slop ?? {});
  // Negative offsets push the edges outwards: a slop of 8 makes a control 24 wide take touches
  // across 40. Sides missing from an object count as 0.
  return { position: 'absolute', top: -top, bottom: -bottom, left: -left, right: -right } as const;
};

function describe({ accessibilityRole, accessibilityState = {} }: TouchableOpacityProps) {
  const { selected, checked, expanded, busy, disabled } = accessibilityState;
  // A tab is selected, while other controls are pressed. States left undefined set no attribute.
  return {
    [accessibilityRole === 'tab' ? 'aria-selected' : 'aria-pressed']: selected,
    'aria-checked': checked,
    'aria-expanded': expanded,
    'aria-busy': busy,
    'aria-disabled': disabled,
  };
}

/** The browser knows neither touch areas that reach beyond a control nor its state in a phone's words. */
export const Touchable = ({ hitSlop, accessibilityState, children, ...rest }: TouchableOpacityProps) => (
  <TouchableOpacity {...describe({ ...rest, accessibilityState })} {...rest}>
    {!!hitSlop && !rest.disabled && <View style={reach(hitSlop)} />}
    {children}
  </TouchableOpacity>
);
