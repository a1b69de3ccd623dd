import { createRef } from 'react';
import type { UploadStackItem } from './uploadStackItem';

/** Filled by the mounted queue, so that files can be added from anywhere. */
export const UploadComponentRef = createRef<{ addFilesToStack(files: UploadStackItem[]): void }>();
