import { PublicKey } from '@/platform/configuration';

export const getShareLink = (documentId: string) => `${PublicKey().APP_BASE_URL}viewer/${documentId}`;

/** Thumbnails are stored as paths; those of cloud files are whole addresses. */
export const getThumbnail = (path: string) =>
  path.includes('http') ? path : `${PublicKey().TAVIX_S3_RESOURCES_URL}/${path}`;
