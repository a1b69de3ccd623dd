/*
 * Connects the form from `useChangeName` to the shared `NameScreen` and adds translated texts and
 * keyboard settings. The form is spread last, so its props win over equally named ones.
 */
import { useTranslation } from 'react-i18next';
import { NameScreen } from '@/ui/components/NameScreen';
import { useChangeName } from './useChangeName';

export function ChangeName() {
  const { t } = useTranslation();
  const form = useChangeName();
  return (
    <NameScreen
      title={t('changeNameScreen.header')}
      saveLabel={t('changeNameScreen.btnSave')}
      fieldProps={{
        placeholder: t('changeNameScreen.placeholderInput'),
        autoCapitalize: 'sentences',
        autoCorrect: false,
      }}
      {...form}
    />
  );
}
