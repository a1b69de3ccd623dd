import { createRef } from 'react';
import type { UploadStackItem } from './uploadStackItem';

/** Filled by the mounted queue, so that files can be added from anywhere. */
export const UploadComponentRef = createRef<{
  addFilesToStack(files: UploadStackItem[]): void;
  /** Of all files that are still to be sent, also of people who have signed out. */
  getLocalCopies(): string[];
}>();
