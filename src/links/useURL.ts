import { useContext, useEffect, useEffectEvent, useRef } from 'react';
import { incomingLinks } from '@/platform/arrivals/incomingLinks';
import { linkService } from '@/platform/arrivals/linkService';
import type { LinkRecord } from '@/platform/arrivals/linkService.types';
import { telemetry } from '@/platform/telemetry/telemetry';
import { dispatch } from '@/services/storeAccess';
import { AppOpenSource } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { setIsInitDeepLink } from '@/state/app/appSlice';
import { RouteName } from '@/state/navigation/routeName';
import { checkDeepLinkResult } from './checkDeepLinkResult';
import { DeepLinkContext } from './DeepLinkProvider';
import { DEEPLINK_FLOW, isLinkServiceUrl, toPendingLink } from './deepLinks';
import { findDeliveredLink } from './findDeliveredLink';

/** Resolves to null for links that the link service delivers separately. */
async function readLaunchLink() {
  const link = await incomingLinks.getLaunchLink();
  const { $deeplink_path: delivered } = await linkService.getLaunchRecord();
  return delivered || !link || isLinkServiceUrl(link) ? null : link;
}

/** Handles every link that reaches the app. The remaining navigation waits for a screen with `useDeepLinks`. */
export function useURL() {
  const { addDeepLink, addPayload } = useContext(DeepLinkContext);

  const newest = useRef('');

  const queue = useEffectEvent(async (url: string, flow?: DEEPLINK_FLOW) => {
    newest.current = url;
    // Ignore links that can't be parsed.
    const result = await checkDeepLinkResult(url, flow).catch(() => undefined);
    // Ignore the result if the user has opened another link in the meantime.
    if (!result || newest.current !== url) return;
    if (result.needsAccount) {
      const retryLink = () => void queue(url, flow);
      addDeepLink({ id: RouteName.HOME, action: retryLink });
    }
    if (!result.action || result.didDeepLinkLand) return;
    addDeepLink(toPendingLink(result.action));
    if (result.persistPayload) addPayload(result.action);
  });

  useEffect(() => {
    // Runs on every mount, because Android can recreate the activity of a running app with a new launch link.
    dispatch(setIsInitDeepLink(true));
    void readLaunchLink().then((link) => {
      if (!link) return;
      void TrackingEvent.logAppOpen(undefined, link);
      void queue(link);
    });
  }, []);

  useEffect(() => {
    void telemetry.engagement.getLaunchLink().then((link) => {
      if (link) void queue(link);
    });
  }, []);

  useEffect(() => incomingLinks.onLink((link) => !isLinkServiceUrl(link) && void queue(link)), []);

  const receive = useEffectEvent((params?: LinkRecord) => {
    const link = findDeliveredLink(params);
    if (!link) return;
    void TrackingEvent.logAppOpen(AppOpenSource.EMAIL);
    void queue(link, DEEPLINK_FLOW.BRANCH);
  });
  useEffect(() => linkService.onRecord(({ error, params }) => !error && receive(params)), []);
}
