import type { RefObject } from 'react';

/** What a mounted notice fills its reference with. */
export interface Notice {
  show(): void;
  hide(): void;
}

/** Fails without a reason while the notice isn't mounted. */
export function tellNotice(notice: RefObject<Notice | null>, operation: keyof Notice): Promise<void> {
  const told = notice.current ? Promise.resolve(notice.current[operation]()) : Promise.reject();
  // Hardly a caller looks at the answer; a failure must not count as an unhandled one.
  told.catch(() => {});
  return told;
}
