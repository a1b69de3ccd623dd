import { createRef } from 'react';

export interface NotifyNewVersionHandle {
  open(): void;
  close(): void;
}

export const NotifyNewVersionProviderRef = createRef<NotifyNewVersionHandle>();

export const NotifyNewVersionService = {
  open: () => NotifyNewVersionProviderRef.current?.open(),
  close: () => NotifyNewVersionProviderRef.current?.close(),
};
