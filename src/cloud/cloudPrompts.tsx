/*
 * Shows the dialogs and messages for cloud files that can't be reached, opened or converted. The
 * sign-in questions share one confirm dialog and differ in their title and content, so callers get
 * a plain boolean. The two alerts report that they were closed through a callback instead.
 */
import { AlertService } from '@/services/dialogs/alertService';
import { ConfirmModalService, type ConfirmOptions } from '@/services/dialogs/confirmModalService';
import { ToastService } from '@/services/dialogs/toastService';
import type { CloudProvider } from '@/services/rest/cloudTokens';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { cloudTexts, DOWNLOAD_FAILED } from './cloudTexts';

/** Resolves to true if the user wants to sign in again. Otherwise false, even if the dialog can't be shown. */
const confirmSignIn = (question: Pick<ConfirmOptions, 'title' | 'content' | 'renderContent'>) =>
  ConfirmModalService.isConfirmed({
    image: ImageAssets.TOAST_ERROR,
    ...question,
    labelButtonYes: 'Re-Sign In',
    labelButtonNo: 'Cancel',
  });

export const confirmSignInAfterExpiry = (service: CloudProvider) =>
  confirmSignIn({ title: 'Session expired', content: cloudTexts[service].expired });

export const confirmSignInForPermission = (service: CloudProvider) =>
  confirmSignIn({ title: cloudTexts[service].deniedTitle, content: cloudTexts[service].denied });

/**
 * Both emails are strings, so the compiler won't notice if they are swapped: the connected account
 * comes first. Callers pass an empty string for a document without a remote email.
 */
export const confirmAccountSwitch = (signedInEmail: string, documentRemoteEmail: string) =>
  confirmSignIn({
    title: 'Access needed',
    // Rendered instead of passed as `content`, because the two emails are bold within the
    // sentence.
    renderContent: () => (
      <Text center>
        {'The document was uploaded by '}
        <Text bold>{documentRemoteEmail}</Text>
        {", but you're authorizing with "}
        <Text bold>{signedInEmail}</Text>
        {'. You can either re-sign in or ask the owner to share it with you.'}
      </Text>
    ),
  });

/**
 * The backdrop is disabled so that a tap beside the alert can't close it without `onClosed`, which
 * may have to leave the screen.
 */
export const showDownloadFailed = (onClosed: () => void) =>
  AlertService.show({
    image: ImageAssets.TOAST_ERROR,
    title: 'Can not open file',
    content: DOWNLOAD_FAILED,
    isDisableBackdrop: true,
    onPressNo: onClosed,
  });

/** Delayed until the closing page or menu is gone. */
export const showAccessDenied = () => setTimeout(() => ToastService.error({ msg: 'Access denied' }), 500);

/**
 * The limit is put before "MB" unchanged, so it must be in megabytes: 50 reads as "over 50MB".
 */
export const showAlertFileSizeTooLarge = (maxSizeMB: number, onPressNo?: () => void) =>
  AlertService.show({
    title: 'Document size restricted',
    content: `Your file size is over ${maxSizeMB}MB and can't be converted to Tavix storage to share with others.`,
    onPressNo,
  });
