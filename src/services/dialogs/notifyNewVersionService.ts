import { createDialogService } from './createDialogService';

export interface NotifyNewVersionHandle {
  open(): void;
  close(): void;
}

export const [NotifyNewVersionProviderRef, NotifyNewVersionService] = createDialogService<NotifyNewVersionHandle>(
  'open',
  'close',
);
