import { PublicKey } from '@/platform/settings/configuration';

/** Returns the URL of a user's or Zurava's avatar. */
export const generateUrl = (remoteId: string | null | undefined) =>
  `${PublicKey().APP_BASE_URL}api/web/user/getAvatar?remoteId=${remoteId}`;
