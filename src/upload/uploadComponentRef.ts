import { createRef } from 'react';
import type { UploadStackItem } from './uploadStackItem';

/** Set by the mounted queue, so that files can be added from anywhere. */
export const UploadComponentRef = createRef<{
  addFilesToStack(files: UploadStackItem[]): void;
  /** Paths of the cached files that are still to be uploaded, also for users who have signed out. */
  getLocalCopies(): string[];
}>();
