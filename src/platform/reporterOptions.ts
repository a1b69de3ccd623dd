/*
 * Builds the reporter's start options, whose two hooks pass breadcrumbs and events through
 * `withoutSecrets` before they are kept or sent.
 */
import type { Breadcrumb, ReporterSettings } from './errorReporter.types';
import { withoutSecrets } from './withoutSecrets';

interface ReportedEvent {
  extra?: Record<string, unknown>;
}

/** What both halves of the reporter are started with. */
export const reporterOptions = (
  dsn: string,
  { environment, describedAddress, getSessionAddress }: ReporterSettings,
) => ({
  dsn,
  environment,
  tracesSampleRate: 1,
  attachScreenshot: false,
  sendDefaultPii: false,
  beforeBreadcrumb<Crumb extends Breadcrumb>(crumb: Crumb): Crumb | null {
    // Returning null drops the crumb, so HTTP requests to `describedAddress` leave none; crumbs of
    // other types stay, whatever their URL.
    const isDescribed = crumb.type === 'http' && String(crumb.data?.url).startsWith(describedAddress);
    return isDescribed ? null : (withoutSecrets(crumb) as Crumb);
  },
  beforeSend<Event extends ReportedEvent>(event: Event): Event {
    // Asked anew for each event, since there may be no session address yet at the start.
    const session = getSessionAddress();
    // An event without `extra` stays without it, even when there is a session.
    const extra = session && event.extra ? { ...event.extra, LogRocket: session } : event.extra;
    return withoutSecrets({ ...event, extra }) as Event;
  },
});
