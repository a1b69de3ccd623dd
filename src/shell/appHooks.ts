import { useCheckAppVersion } from '@/gates/useCheckAppVersion';
import { useRemoteConfig } from '@/gates/useRemoteConfig';
import { useSplashScreen } from '@/gates/useSplashScreen';
import { useIncomingFiles } from '@/links/useIncomingFiles';
import { useOpenIncomingFiles } from '@/links/useOpenIncomingFiles';
import { useURL } from '@/links/useURL';
import { useCreateFolderSubscription } from '@/live/useCreateFolderSubscription';
import { useDeleteDocumentSubscription } from '@/live/useDeleteDocumentSubscription';
import { useDeleteMemberOrgSubscription } from '@/live/useDeleteMemberOrgSubscription';
import { useNotificationCounters } from '@/live/useNotificationCounters';
import { useDeleteNotificationSubscription, useNewNotificationSubscription } from '@/live/useNotificationSubscriptions';
import { useSocket } from '@/live/useSocket';
import { useTeamRoleEvent } from '@/live/useTeamRoleEvent';
import { useUpdateDocumentInfoSubscription } from '@/live/useUpdateDocumentInfoSubscription';
import { useUpdateDocumentSubscription } from '@/live/useUpdateDocumentSubscription';
import { useUpdateFolderDocsSubscription } from '@/live/useUpdateFolderDocsSubscription';
import { useUpdateFolderSubscription } from '@/live/useUpdateFolderSubscription';
import { useUpdateOrgRoleSubscription } from '@/live/useUpdateOrgRoleSubscription';
import { useNotification } from '@/notifications/useNotification';
import { useAutoCreateDefaultZurava } from '@/onboarding/useAutoCreateDefaultZurava';
import { useSwitchLanguage } from '@/profile/useSwitchLanguage';
import { useFacebook } from '@/services/tracking/trackingEvent';
import { useNewRefreshToken } from '@/session/useNewRefreshToken';
import { useEndUploadsWithSession } from '@/upload/UploadingContext';
import { useChangeOutbox } from '@/viewer/comments/rejectedChanges';
import { useReUploadBackground } from '@/viewer/device/useReUploadBackground';
import { useAppOpenEvent } from './useAppOpenEvent';

/** These hooks run once per app start, whether or not a user is signed in. */

/** Run outside the navigation container, so they can only navigate with `NavigationService`. */
export const appHooks: (() => void)[] = [
  useAppOpenEvent,
  useCheckAppVersion,
  useNewRefreshToken,
  useSplashScreen,
  useFacebook,
  useSwitchLanguage,
  useRemoteConfig,
];

/** Run inside the navigation container. */
export const sessionHooks: (() => void)[] = [
  useURL,
  useAutoCreateDefaultZurava,
  useIncomingFiles,
  useOpenIncomingFiles,
  // Before `useSocket`, whose connection sends the changes.
  useChangeOutbox,
  useSocket,
  useNotification,
  useUpdateDocumentInfoSubscription,
  useUpdateDocumentSubscription,
  useUpdateFolderSubscription,
  useCreateFolderSubscription,
  useDeleteDocumentSubscription,
  useUpdateFolderDocsSubscription,
  useDeleteMemberOrgSubscription,
  useUpdateOrgRoleSubscription,
  useTeamRoleEvent,
  useNewNotificationSubscription,
  useDeleteNotificationSubscription,
  useNotificationCounters,
  useReUploadBackground,
  useEndUploadsWithSession,
];
