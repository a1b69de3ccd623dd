import { PublicKey } from '@/platform/configuration';

/** The address of an uploaded avatar, for people and Zuravas alike. */
export const generateUrl = (remoteId: string | null | undefined) =>
  `${PublicKey().APP_BASE_URL}api/web/user/getAvatar?remoteId=${remoteId}`;
