import type { ComponentType } from 'react';
import { DocumentMenu } from '@/documents/menu/DocumentMenu';
import { MultipleDeleteBottomSheet } from '@/documents/menu/MultipleDeleteBottomSheet';
import { ModalCreateFolder } from '@/folders/ModalCreateFolder';
import { AccessRestriction } from '@/gates/AccessRestriction';
import { ModalInternalError } from '@/gates/ModalInternalError';
import { ModalMaintenance } from '@/gates/ModalMaintenance';
import { ModalNetworkConnected } from '@/gates/ModalNetworkConnected';
import { ModalSessionExpired } from '@/gates/ModalSessionExpired';
import { NotifyNewVersion } from '@/gates/NotifyNewVersion';
import { Uploads } from '@/home/Uploads';
import { BottomSheetAskNotification } from '@/notifications/BottomSheetAskNotification';
import { ModalOrganization } from '@/organizations/ModalOrganization';
import { ToolTipMigrationDocument } from '@/organizations/ToolTipMigrationDocument';
import { ModalChangeLanguage } from '@/profile/ModalChangeLanguage';
import { ModalFeedback } from '@/profile/ModalFeedback';
import { ModalRatingPrompt } from '@/profile/ModalRatingPrompt';
import { ModalSwitchLanguage } from '@/profile/ModalSwitchLanguage';
import { BottomSheetShareByLink } from '@/sharing/BottomSheetShareByLink';
import { ModalRequestPermission } from '@/sharing/ModalRequestPermission';
import { AlertModalProvider } from '@/ui/dialogs/AlertModalProvider';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { ToastProvider } from '@/ui/dialogs/ToastProvider';
import { ModalNotifyUploadToMember } from '@/upload/ModalNotifyUploadToMember';
import { ModalModalDecryptPDF } from '@/viewer/opening/ModalModalDecryptPDF';

/** Mounted once. Dialogs are shown on top of the screens, with the newest one on top. */
export const dialogs: ComponentType[] = [
  Uploads,
  AlertModalProvider,
  ModalNetworkConnected,
  ToastProvider,
  NotifyNewVersion,
  ModalInternalError,
  AccessRestriction,
  ModalChangeLanguage,
  ModalSwitchLanguage,
  ModalMaintenance,
  ModalSessionExpired,
];

/** Dialogs that belong to a user. They are reset on sign-out, so that the next user doesn't see them. */
export const userDialogs: ComponentType[] = [
  ModalModalDecryptPDF,
  ModalNotifyUploadToMember,
  MultipleDeleteBottomSheet,
  DocumentMenu,
  ModalCreateFolder,
  ModalRequestPermission,
  BottomSheetShareByLink,
  BottomSheetAskNotification,
  ModalFeedback,
  ModalRatingPrompt,
  ConfirmModal,
  ModalOrganization,
  ToolTipMigrationDocument,
];
