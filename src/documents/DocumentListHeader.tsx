/*
 * Draws the heading above the documents, with a button that flips the stored layout.
 * `DocumentListHeader` decides from the current tab and `hideFolder` whether there is a heading at
 * all, and `DocumentsTitle` reads the layout and changes it through the store, so other readers of
 * `getLayout` follow.
 */
import { useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import { DocListType } from '@/state/document/documentEnums';
import { getLayout, getTabDocuments } from '@/state/home/homeSelectors';
import { setLayout } from '@/state/home/homeSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { StaticContext } from '@/ui/globalContext';
import { Icon } from '@/ui/icons/Icon';

/** Title row with the switch between list and grid. */
export function DocumentsTitle({ hasSwitch }: { hasSwitch: boolean }) {
  const dispatch = useAppDispatch();
  const { resetAnimationData } = useContext(StaticContext);
  const isGrid = useAppSelector(getLayout) === DocListType.Grid;

  // `resetAnimationData` is called before the dispatch, ahead of the render that the new layout
  // causes.
  const switchLayout = () => {
    resetAnimationData();
    dispatch(setLayout(isGrid ? DocListType.List : DocListType.Grid));
  };

  return (
    <View style={styles.line}>
      <Text type="h5" accessibilityRole="header">
        Documents
      </Text>
      {hasSwitch && (
        <ScaleTouchable accessibilityLabel={isGrid ? 'Show as a list' : 'Show as a grid'} onPress={switchLayout}>
          <Icon name={isGrid ? 'basic-list' : 'basic-grid'} />
        </ScaleTouchable>
      )}
    </View>
  );
}

export function DocumentListHeader({ hideFolder }: { hideFolder: boolean }) {
  // The selector returns a boolean, so going from 5 to 6 documents does not render the header
  // again.
  const hasDocuments = useAppSelector((state) => getTabDocuments(state).length > 0);
  // Without documents the title stays as long as folders are shown, but loses its switch. With
  // neither, nothing is rendered.
  return hasDocuments || !hideFolder ? <DocumentsTitle hasSwitch={hasDocuments} /> : null;
}

const styles = StyleSheet.create({
  line: { height: 40, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
