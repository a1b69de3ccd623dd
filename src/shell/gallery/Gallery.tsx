/*
 * Shows one section of UI samples at a time beneath a row of tabs. The `sections` table drives
 * both: its keys become the tabs, and the selected key looks up the component to render.
 */
import { type ComponentType, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { TabBar } from '@/ui/components/TabBar';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { Colors } from '@/ui/theme/colors';
import { ColorSection, GlyphSection, ImageSection, TextStyleSection } from './AssetSections';
import { ButtonSection, ChoiceSection, InputSection, LoadingSection, PersonSection } from './ControlSections';
import { DialogSection } from './DialogSection';

/**
 * Key order is tab order. A section added here gets its tab without further changes.
 */
const sections: Record<string, ComponentType> = {
  Buttons: ButtonSection,
  Inputs: InputSection,
  Choices: ChoiceSection,
  People: PersonSection,
  Waiting: LoadingSection,
  Dialogs: DialogSection,
  Texts: TextStyleSection,
  Colours: ColorSection,
  Glyphs: GlyphSection,
  Pictures: ImageSection,
};

const tabs = Object.keys(sections).map((name) => ({ label: name, value: name }));

/** Shows all UI components, for developers. Not part of production builds. */
export function Gallery() {
  // Has to be a key of `sections`, otherwise there is no component to render.
  const [selected, setSelected] = useState('Buttons');
  // The capital letter makes JSX treat this as a component, not a native tag.
  const Section = sections[selected];
  // The `key` remounts the scroll view on a tab change, so each section starts at the top.
  return (
    <View style={styles.page}>
      <TavixHeader title="Gallery" enableGoBack={false}>
        <TabBar data={tabs} selectedValue={selected} onChange={setSelected} canScroll />
      </TavixHeader>
      <ScrollView key={selected} contentContainerStyle={styles.content}>
        <Section />
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.WHITE },
  content: { padding: 24, paddingBottom: 96 },
});
