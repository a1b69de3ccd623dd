/*
 * Renders options as a radio group in which at most one is selected. The parent owns `value`; a
 * press on an option passes that option's value to `onChangeValue`.
 */
import { StyleSheet, View } from 'react-native';
import { Colors } from '../theme/colors';
import { RadioButton, type RadioButtonProps } from './RadioButton';

interface RadioButtonListProps<Value extends string> {
  options?: Pick<RadioButtonProps<Value>, 'value' | 'label' | 'description' | 'disabled'>[];
  value?: Value;
  onChangeValue?: (value: Value) => void;
  /** Space between the options. */
  separate?: number;
  /** A divider between the options. */
  line?: boolean;
}

export function RadioButtonList<Value extends string = string>({
  options = [],
  value,
  onChangeValue,
  separate,
  line,
}: RadioButtonListProps<Value>) {
  // Comparing positions instead of values keeps the selection single: if two options have the same
  // value, only the first is marked. Without a match, this is -1 and none is selected.
  const chosen = options.findIndex((option) => option.value === value);
  return (
    <View accessibilityRole="radiogroup">
      {options.map((option, index) => {
        // The last option gets neither space nor divider, since both belong between options.
        const isLast = index === options.length - 1;
        return (
          <RadioButton
            key={option.value}
            {...option}
            isSelected={index === chosen}
            onChangeValue={onChangeValue}
            containerStyle={!isLast && [!!separate && { marginBottom: separate }, line && styles.line]}
          />
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  line: { borderBottomWidth: 1, borderBottomColor: Colors.NEUTRAL_20 },
});
