/*
 * Draws the progress of creating a Zurava as a row of discs joined by lines. The current step
 * comes from the context, and its position in the steps array decides how each disc and line
 * looks.
 */
import { Fragment, useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon } from '@/ui/icons/Icon';
import type { IconNameValue } from '@/ui/icons/iconGlyphMap';
import { Colors } from '@/ui/theme/colors';
import { CreateZuravaContext, ProcessBarCreateZuravaType } from './createZuravaContext';

/**
 * The array order is the order on screen and defines which steps count as done.
 */
const steps: { step: ProcessBarCreateZuravaType; icon: IconNameValue }[] = [
  { step: ProcessBarCreateZuravaType.SET_UP_ZURAVA, icon: 'location-org' },
  { step: ProcessBarCreateZuravaType.ADD_COLLABORATORS, icon: 'add-user' },
  { step: ProcessBarCreateZuravaType.FINISH, icon: 'basic-star' },
];

export function ProcessBarCreateZurava() {
  const { process } = useContext(CreateZuravaContext);
  // With ADD_COLLABORATORS this is 1: the label says "Step 2 of 3", the first disc shows a check
  // mark, the second its own icon in the active colours, and the third stays neutral.
  const current = steps.findIndex(({ step }) => step === process);
  return (
    <View
      style={styles.bar}
      accessibilityRole="progressbar"
      accessibilityLabel={`Step ${current + 1} of ${steps.length}`}
    >
      {steps.map(({ step, icon }, index) => {
        const isActive = index <= current;
        // The line before a disc shares its colour, so it fills once that step is reached.
        const color = isActive ? Colors.SUCCESS_50 : Colors.NEUTRAL_10;
        return (
          <Fragment key={step}>
            {index > 0 && <View style={[styles.line, { backgroundColor: color }]} />}
            <View style={[styles.disc, { backgroundColor: color }]}>
              <Icon
                name={current > index ? 'basic-check' : icon}
                size={20}
                color={isActive ? Colors.WHITE : Colors.NEUTRAL_80}
              />
            </View>
          </Fragment>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', marginBottom: 24 },
  disc: { width: 28, height: 28, borderRadius: 14, alignItems: 'center', justifyContent: 'center' },
  line: { flex: 1, height: 4 },
});
