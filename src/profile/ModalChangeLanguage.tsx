/*
 * Lists the languages in a sheet and switches to the one pressed. The sheet attaches itself to the
 * shared `ChangeLanguageModalRef`, so code elsewhere can open it without a prop or a parent's ref.
 * The check mark follows `i18n.language`, which `useTranslation` keeps current by rendering again
 * after a change.
 */
import { useImperativeHandle, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BottomSheet, type BottomSheetHandle } from '@/ui/components/BottomSheet';
import { Text } from '@/ui/components/Text';

import { Colors } from '@/ui/theme/colors';
import { CheckMark } from './CheckMark';
import { ChangeLanguageModalRef, ListLanguages } from './changeLanguageModalService';
import { ignoreShowModalSwitchLanguage } from './deviceLanguage';
import { SectionItem } from './SectionItem';

export function ModalChangeLanguage() {
  const { i18n } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const sheet = useRef<BottomSheetHandle>(null);
  const close = () => sheet.current?.close();
  // The ref holds a single handle, so this component should be mounted once. A second instance
  // would replace the handle of the first.
  useImperativeHandle(ChangeLanguageModalRef, () => ({ open: () => sheet.current?.open(), close }));

  // The promise from `changeLanguage` isn't awaited, so the sheet closes without waiting for the
  // translations to load.
  const choose = (code: string) => {
    i18n.changeLanguage(code);
    ignoreShowModalSwitchLanguage();
    close();
  };

  // An entry is marked only if its code equals the current language exactly: with `en-US` active,
  // an entry `en` would stay unmarked.
  return (
    <BottomSheet ref={sheet} accessibilityLabel="Select language">
      <View style={styles.header}>
        <Text type="body1_semiBold" center>
          Select language
        </Text>
      </View>
      <View style={{ paddingBottom: bottom + 16 }}>
        {ListLanguages.map(({ code, label }) => (
          <SectionItem
            key={code}
            text={label}
            isChosen={code === i18n.language}
            iconRight={<CheckMark isChecked={code === i18n.language} />}
            onPress={() => choose(code)}
          />
        ))}
      </View>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  header: { paddingBottom: 16, borderBottomWidth: 1, borderBottomColor: Colors.NEUTRAL_20 },
});
