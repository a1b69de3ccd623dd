import { PublicKey } from '@/platform/settings/configuration';

export const getShareLink = (documentId: string) => `${PublicKey().APP_BASE_URL}viewer/${documentId}`;

/** Thumbnails are stored as paths, except for cloud files, which have complete URLs. */
export const getThumbnail = (path: string) =>
  path.includes('http') ? path : `${PublicKey().TAVIX_S3_RESOURCES_URL}/${path}`;
