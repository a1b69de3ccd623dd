/*
 * Lets a person name a copy of a document and pick the place it goes to. `MakeACopy` takes the
 * document from the route and hands it to `useMakeACopy`, which holds the name, the checks and the
 * copying. The hook's `control` drives `DestinationPage`, where the place is picked, while the
 * name field and the button are passed in as slots. `CopyInfo` keeps only its own open or closed
 * state.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { DocumentData } from '@/state/records';
import { Button } from '@/ui/components/Button';
import { Loading } from '@/ui/components/Loading';
import { Popover } from '@/ui/components/Popover';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { TextInput } from '@/ui/components/TextInput';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import { DestinationPage } from './DestinationPage';
import { useMakeACopy } from './useMakeACopy';

const TIP_DURATION = 3000;

/** Tells what a copy takes along. */
function CopyInfo() {
  const icon = useRef<View>(null);
  const [isVisible, setIsVisible] = useState(false);
  const hide = () => setIsVisible(false);
  useEffect(() => {
    // A closed tip needs no timer, so one runs only from opening to closing.
    if (!isVisible) return;
    const timer = setTimeout(() => setIsVisible(false), TIP_DURATION);
    // Closing by hand clears the timer too. Otherwise a tip opened at 0 s, closed at 2 s and
    // opened again at 2.5 s would vanish at 3 s, after half a second.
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

export function MakeACopy({ route }: { route: { params: { document: DocumentData } } }) {
  const { control, documentName, setDocumentName, fault, loading, errorMessage, copy } = useMakeACopy(
    route.params.document,
  );
  // The info icon shows only while `control.level` has no `record`. The button needs a selected
  // item, and either a name fault or an error message blocks it.
  return (
    <DestinationPage
      control={control}
      isMove={false}
      title="Make a copy"
      personalTitle="Personal Documents"
      headerRight={!control.level.record && <CopyInfo />}
      form={
        <View style={styles.form}>
          {!!errorMessage && (
            <View style={styles.banner} accessibilityLiveRegion="polite">
              <Text color={Colors.PRIMARY}>{errorMessage}</Text>
            </View>
          )}
          <TextInput
            placeholder="Name"
            value={documentName}
            onChangeText={setDocumentName}
            errorText={fault}
            clearIcon
          />
        </View>
      }
      heading={<Text gray>Copy Document to:</Text>}
      button={<Button label="Copy" disabled={!control.itemSelected || !!fault || !!errorMessage} onPress={copy} />}
    >
      {loading && <Loading useModalWrapper />}
    </DestinationPage>
  );
}

const styles = StyleSheet.create({
  form: { gap: 12, paddingHorizontal: 24, paddingTop: 12 },
  banner: { padding: 12, borderRadius: 8, backgroundColor: Colors.PRIMARY_10 },
  tip: { flexDirection: 'row', alignItems: 'flex-start', width: 255, padding: 12, backgroundColor: Colors.NEUTRAL },
  tipText: { flex: 1, marginRight: 8 },
});
