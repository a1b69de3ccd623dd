/*
 * Draws the beginning of a video on a small canvas and returns it as a JPEG data URL.
 */
import { fileStore } from './fileStore';
import type { CreateVideoThumbnail } from './videoThumbnail.types';

const SIZE = 96;

export const createVideoThumbnail: CreateVideoThumbnail = async (uri) => {
  const video = document.createElement('video');
  video.muted = true;
  video.src = await fileStore.imageUri(uri);
  await new Promise((resolve, reject) => {
    // By this event a frame can be drawn; the metadata alone would only tell the dimensions.
    video.onloadeddata = resolve;
    video.onerror = reject;
  });
  const canvas = document.createElement('canvas');
  canvas.width = SIZE;
  // Keeps the aspect ratio: 1920 × 1080 becomes 96 × 54.
  canvas.height = Math.round((SIZE * video.videoHeight) / video.videoWidth);
  canvas.getContext('2d')?.drawImage(video, 0, 0, canvas.width, canvas.height);
  return canvas.toDataURL('image/jpeg');
};
