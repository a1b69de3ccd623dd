import { createContext, type ReactNode, useMemo, useState } from 'react';
import type { LinkNavigation, PendingDeepLink } from './deepLinks';

interface DeepLinkContextValue {
  /** At most one link, because a newer one replaces it. */
  deepLinksState: PendingDeepLink[];
  addDeepLink(link: PendingDeepLink): void;
  removeDeepLink(link: PendingDeepLink): void;
  /** Destination of the last link to a document list, until that list is shown. */
  payloadDeeplink?: LinkNavigation;
  addPayload(payload: LinkNavigation): void;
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

/** Mounted above the navigator, so that a pending link survives when the stack changes. */
export function DeepLinkProvider({ children }: { children: ReactNode }) {
  const [deepLinksState, setDeepLinks] = useState<PendingDeepLink[]>([]);
  const [payloadDeeplink, setPayload] = useState<LinkNavigation>();
  const [operations] = useState(() => ({
    addDeepLink: (link: PendingDeepLink) => setDeepLinks([link]),
    // Compare the object instead of its ID, so that a newer link to the same screen stays.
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
