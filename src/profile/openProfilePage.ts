import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { i18n } from '@/services/translations/i18n';
import { TavixAuthService } from '@/session/tavixAuthService';
import { ImageAssets } from '@/ui/images/imageAssets';

const openAfterConfirmation = (title: string) => () =>
  void ConfirmModalService.show({
    image: ImageAssets.TOAST_WARNING,
    title: i18n.t(`confirmModalService.${title}`),
    content: i18n.t('confirmModalService.actionOnlyPerformedOnTavix'),
    labelButtonYes: i18n.t('confirmModalService.btnProceed'),
    onPressYes: TavixAuthService.openWebsiteTavix,
    labelButtonNo: i18n.t('confirmModalService.btnCancel'),
  });

// Only the web app's profile page offers these actions.
export const handleChangePassword = openAfterConfirmation('changePassword');
export const handlePressDelete = openAfterConfirmation('deactivateAccount');
