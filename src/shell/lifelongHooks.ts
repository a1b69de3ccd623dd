import { useCreateFolderSubscription } from '@/notifications/useCreateFolderSubscription';
import { useDeleteDocumentSubscription } from '@/notifications/useDeleteDocumentSubscription';
import { useDeleteMemberOrgSubscription } from '@/notifications/useDeleteMemberOrgSubscription';
import { useSocket } from '@/notifications/useSocket';
import { useUpdateDocumentInfoSubscription } from '@/notifications/useUpdateDocumentInfoSubscription';
import { useUpdateDocumentSubscription } from '@/notifications/useUpdateDocumentSubscription';
import { useUpdateFolderDocsSubscription } from '@/notifications/useUpdateFolderDocsSubscription';
import { useUpdateFolderSubscription } from '@/notifications/useUpdateFolderSubscription';
import { useUpdateOrgRoleSubscription } from '@/notifications/useUpdateOrgRoleSubscription';
import { useSwitchLanguage } from '@/profile/useSwitchLanguage';
import { useFacebook } from '@/services/trackingEvent';
import { useCheckAppVersion } from './gates/useCheckAppVersion';
import { useRemoteConfig } from './gates/useRemoteConfig';
import { useSplashScreen } from './gates/useSplashScreen';
import { useNewRefreshToken } from './session/useNewRefreshToken';
import { useAppOpenEvent } from './useAppOpenEvent';

/** Each runs once for the life of the app, whoever is signed in. */

/** Outside the navigation container: these navigate only through NavigationService. */
export const appHooks: (() => void)[] = [
  useAppOpenEvent,
  useCheckAppVersion,
  useNewRefreshToken,
  useSplashScreen,
  useFacebook,
  useSwitchLanguage,
  useRemoteConfig,
];

/** Inside the navigation container. */
export const sessionHooks: (() => void)[] = [
  useSocket,
  useUpdateDocumentInfoSubscription,
  useUpdateDocumentSubscription,
  useUpdateFolderSubscription,
  useCreateFolderSubscription,
  useDeleteDocumentSubscription,
  useUpdateFolderDocsSubscription,
  useDeleteMemberOrgSubscription,
  useUpdateOrgRoleSubscription,
];
