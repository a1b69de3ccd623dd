/*
 * Shows the current language with a button to change it, except in production, where it renders
 * nothing.
 */
import { useTranslation } from 'react-i18next';
import { isProduction } from '@/platform/settings/configuration';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';
import { ChangeLanguageModalService } from './changeLanguageModalService';
import { getLanguageLabel } from './deviceLanguage';
import { SectionHeader } from './SectionHeader';
import { SectionItem } from './SectionItem';

export function SettingLanguage() {
  const { t, i18n } = useTranslation();
  // Has to stay below `useTranslation`, since hooks must run before an early return.
  if (isProduction) return null;
  // The entry gets no `onPress`, so it is a plain view and just the word on the right reacts to
  // touches. `hitSlop` widens that small target by 16 on each side.
  return (
    <>
      <SectionHeader title={t('settingScreen.generalSection')} />
      <SectionItem
        iconLeft="language"
        text={t('settingScreen.language')}
        subText={getLanguageLabel(i18n.language)}
        iconRight={
          <ScaleTouchable hitSlop={16} onPress={ChangeLanguageModalService.open}>
            <Text type="body2_medium" color={Colors.PRIMARY}>
              {t('settingScreen.change')}
            </Text>
          </ScaleTouchable>
        }
      />
    </>
  );
}
