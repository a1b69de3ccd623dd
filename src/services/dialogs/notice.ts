import { createDialogService } from './createDialogService';

/** What a mounted notice fills its reference with. */
export interface Notice {
  show(): void;
  hide(): void;
}

export const createNoticeService = () => createDialogService<Notice>('show', 'hide');

/** Its operations fail without a reason while the notice isn't mounted. */
export function createAsyncNoticeService() {
  const [notice, service] = createNoticeService();
  const runOperation = (operation: keyof Notice) => () => {
    const told = notice.current ? Promise.resolve(service[operation]()) : Promise.reject();
    // Hardly a caller looks at the answer; a failure must not count as an unhandled one.
    told.catch(() => {});
    return told;
  };
  return [notice, { show: runOperation('show'), hide: runOperation('hide') }] as const;
}
