import { createContext, type ReactNode, useMemo, useState } from 'react';
import type { LinkNavigation, PendingDeepLink } from './deepLinks';

interface DeepLinkContextValue {
  /** At most one: a newer link takes the place of one that still waits. */
  deepLinksState: PendingDeepLink[];
  addDeepLink(link: PendingDeepLink): void;
  removeDeepLink(link: PendingDeepLink): void;
  /** Where the last link to a list leads, until that list shows. */
  payloadDeeplink?: LinkNavigation['payload'];
  addPayload(payload: LinkNavigation['payload']): void;
  removePayload(): void;
}

const nothing = () => {};

export const DeepLinkContext = createContext<DeepLinkContextValue>({
  deepLinksState: [],
  addDeepLink: nothing,
  removeDeepLink: nothing,
  addPayload: nothing,
  removePayload: nothing,
});

/** Above the navigator, so that a waiting link outlives every change of the stack. */
export function DeepLinkProvider({ children }: { children: ReactNode }) {
  const [deepLinksState, setDeepLinks] = useState<PendingDeepLink[]>([]);
  const [payloadDeeplink, setPayload] = useState<LinkNavigation['payload']>();
  const [operations] = useState(() => ({
    addDeepLink: (link: PendingDeepLink) => setDeepLinks([link]),
    // Not by its id: a newer link to the same screen stays.
    removeDeepLink: (done: PendingDeepLink) => setDeepLinks((links) => links.filter((link) => link !== done)),
    addPayload: setPayload,
    removePayload: () => setPayload(undefined),
  }));
  const value = useMemo(
    () => ({ deepLinksState, payloadDeeplink, ...operations }),
    [deepLinksState, payloadDeeplink, operations],
  );
  return <DeepLinkContext value={value}>{children}</DeepLinkContext>;
}
