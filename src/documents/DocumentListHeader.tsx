import { useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import { DocListType } from '@/state/document/documentEnums';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { GlobalContext } from '@/ui/globalContext';
import { Icon } from '@/ui/icons/Icon';

/** The title line of documents, with the switch between list and grid. */
export function DocumentsTitle({ hasSwitch }: { hasSwitch: boolean }) {
  const { docListType, setDocListType, resetAnimationData } = useContext(GlobalContext);
  const isGrid = docListType === DocListType.Grid;

  const switchLayout = () => {
    resetAnimationData();
    setDocListType(isGrid ? DocListType.List : DocListType.Grid);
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
  const hasDocuments = useContext(GlobalContext).getCountDocuments > 0;
  return hasDocuments || !hideFolder ? <DocumentsTitle hasSwitch={hasDocuments} /> : null;
}

const styles = StyleSheet.create({
  line: { height: 40, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
