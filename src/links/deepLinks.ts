import { buildSettings, splitList } from '@/platform/settings/buildSettings';
import type { RouteName } from '@/state/navigation/routeName';
import { openFromOutside } from '@/ui/openFromOutside';

/** How a link arrived: from the operating system, or from the link service, which handles links in emails. */
export const DEEPLINK_FLOW = { APP_LINK: 'appLink', BRANCH: 'branch' } as const;
export type DEEPLINK_FLOW = (typeof DEEPLINK_FLOW)[keyof typeof DEEPLINK_FLOW];

/** Hosts of links that the link service delivers. The operating system reports them as well, which is ignored. */
export const BRANCH_URLS = splitList(
  buildSettings.LINK_SERVICE_HOSTS || 'go.tavix.example,go-test.tavix.example,mail.tavix.example',
);

export const isLinkServiceUrl = (url: string) => BRANCH_URLS.some((host) => url.includes(host));

export interface LinkNavigation {
  name: RouteName;
  params?: object;
}

/** Result of handling a link. Without an `action`, nothing is left to do. */
export interface DeepLinkResult {
  action?: LinkNavigation;
  /** The target's route. */
  linkPath?: RouteName;
  /** True if the user is already on the target screen or the link has been handled. `action` is then ignored. */
  didDeepLinkLand: boolean;
  /** Keeps the payload until the target has been shown, even if the user switches accounts. */
  persistPayload: boolean;
  /** True if the target can only be determined after sign-in. */
  needsAccount?: boolean;
}

export interface PendingDeepLink {
  /** The target's route. */
  id: RouteName;
  action(): void;
}

export const toPendingLink = ({ name, params }: LinkNavigation): PendingDeepLink => ({
  id: name,
  action: () => void openFromOutside(name, params),
});
