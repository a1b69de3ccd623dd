import { buildSettings } from '@/platform/buildSettings';
import { NavigationService } from '@/state/navigation/navigationService';
import type { RouteName } from '@/state/navigation/routeName';
import { closePortals } from '@/ui/dialogs/PortalHost';

export const DeepLinkEnum = { NAVIGATE: 'NAVIGATE', REPLACE: 'REPLACE' } as const;
export type DeepLinkEnum = (typeof DeepLinkEnum)[keyof typeof DeepLinkEnum];

/** Where a link came from: the system, or the link service, which delivers those of mails. */
export const DEEPLINK_FLOW = { APP_LINK: 'appLink', BRANCH: 'branch' } as const;
export type DEEPLINK_FLOW = (typeof DEEPLINK_FLOW)[keyof typeof DEEPLINK_FLOW];

/** The hosts whose links the link service delivers itself; from the system they come a second time. */
export const BRANCH_URLS: string[] = (
  buildSettings.LINK_SERVICE_HOSTS || 'go.tavix.example,go-test.tavix.example,mail.tavix.example'
).split(',');

export const isLinkServiceUrl = (url: string) => BRANCH_URLS.some((host) => url.includes(host));

export interface LinkNavigation {
  type: DeepLinkEnum;
  payload: { name: RouteName; params?: object };
}

/** What is still to be done for a link. Without an action nothing is. */
export interface DeepLinkResult {
  action?: LinkNavigation;
  /** The target's route. */
  linkPath?: RouteName;
  /** The person is on the target already, or the link has been dealt with. */
  didDeepLinkLand: boolean;
  /** The payload is kept until the target could be shown, also for another account. */
  persistPayload: boolean;
  /** The person has just agreed to it, whatever other links have come meanwhile. */
  isConfirmed?: boolean;
  /** Where the link leads can only be found out once somebody is signed in. */
  needsAccount?: boolean;
}

export interface PendingDeepLink {
  /** The target's route. */
  id: RouteName;
  type: DeepLinkEnum;
  action(): void;
}

export const toPendingLink = ({ type, payload: { name, params } }: LinkNavigation): PendingDeepLink => ({
  id: name,
  type,
  action: () => {
    closePortals();
    const lead = type === DeepLinkEnum.REPLACE ? NavigationService.replace : NavigationService.navigate;
    lead(name, params);
  },
});
