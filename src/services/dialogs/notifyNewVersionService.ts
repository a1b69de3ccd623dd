/*
 * Opens and closes a mounted dialog; a call made before it mounts is lost.
 */
import { createDialogService } from './createDialogService';

interface NotifyNewVersionHandle {
  open(): void;
  close(): void;
}

export const [NotifyNewVersionProviderRef, NotifyNewVersionService] = createDialogService<NotifyNewVersionHandle>(
  'open',
  'close',
);
