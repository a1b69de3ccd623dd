import { createDialogService } from './createDialogService';

/** Methods of a mounted notice, available through its ref. */
export interface Notice {
  show(): void;
  hide(): void;
}

export const createNoticeService = () => createDialogService<Notice>('show', 'hide');

/** Like `createNoticeService`, but the methods return promises, which reject while the notice isn't mounted. */
export function createAsyncNoticeService() {
  const [notice, service, findNotice] = createNoticeService();
  const runOperation = (operation: keyof Notice) => () => {
    const told = findNotice() ? Promise.resolve(service[operation]()) : Promise.reject();
    // Avoids unhandled rejections, since most callers ignore the result.
    told.catch(() => {});
    return told;
  };
  return [notice, { show: runOperation('show'), hide: runOperation('hide') }] as const;
}
