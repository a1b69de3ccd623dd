/*
 * Leaves the work to the native thumbnail library and keeps only the image's URI.
 */
import { getThumbnailAsync } from 'expo-video-thumbnails';
import type { CreateVideoThumbnail } from './videoThumbnail.types';

export const createVideoThumbnail: CreateVideoThumbnail = async (uri) => (await getThumbnailAsync(uri)).uri;
