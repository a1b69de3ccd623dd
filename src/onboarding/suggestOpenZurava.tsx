/*
 * Shows a confirm dialog that names the email domain and offers to let its people in or to skip
 * this. It decides nothing itself: the caller's handlers, spread in last, determine what each
 * button does.
 */
import { Trans } from 'react-i18next';
import { ConfirmModalService, type ConfirmOptions } from '@/services/dialogs/confirmModalService';
import { i18n } from '@/services/translations/i18n';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';

/** Suggests letting everyone with the same email domain join the new Zurava. */
export const suggestOpenZurava = (domain: string, answers: Pick<ConfirmOptions, 'onPressYes' | 'onPressNo'>) =>
  ConfirmModalService.show({
    image: ImageAssets.TOAST_INFO,
    title: i18n.t('searchUserCreateZurava.modalSkipInvite.title'),
    // `Trans` puts the domain into the sentence and renders the part tagged `textBold` in the
    // translation as a semi-bold `Text`, which a plain string couldn't do.
    renderContent: () => (
      <Text center gray>
        <Trans
          i18nKey="searchUserCreateZurava.modalSkipInvite.content"
          values={{ domain }}
          components={{ textBold: <Text type="body2_semiBold" /> }}
        />
      </Text>
    ),
    labelButtonYes: i18n.t('searchUserCreateZurava.modalSkipInvite.btnAllow'),
    labelButtonNo: i18n.t('searchUserCreateZurava.modalSkipInvite.btnSkip'),
    ...answers,
  });
