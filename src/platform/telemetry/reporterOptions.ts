import type { Breadcrumb, ReporterSettings } from './errorReporter.types';
import { maskSecrets } from './maskSecrets';

interface ReportedEvent {
  extra?: Record<string, unknown>;
  /** Internal data of the Sentry SDK, which is never sent. Not masked, because it references everything in the SDK. */
  sdkProcessingMetadata?: unknown;
}

const cleanEvent = <Event extends ReportedEvent>({ sdkProcessingMetadata, ...told }: Event) =>
  ({ ...(maskSecrets(told) as object), sdkProcessingMetadata }) as Event;

/** Options for both the browser and the native SDK. */
export const reporterOptions = (dsn: string, { environment, describedUrl, getSessionUrl }: ReporterSettings) => ({
  dsn,
  environment,
  tracesSampleRate: 1,
  attachScreenshot: false,
  sendDefaultPii: false,
  beforeBreadcrumb<Crumb extends Breadcrumb>(crumb: Crumb): Crumb | null {
    const isDescribed = crumb.type === 'http' && String(crumb.data?.url).startsWith(describedUrl);
    return isDescribed ? null : (maskSecrets(crumb) as Crumb);
  },
  beforeSend<Event extends ReportedEvent>(event: Event): Event {
    const session = getSessionUrl();
    const extra = session && event.extra ? { ...event.extra, LogRocket: session } : event.extra;
    return cleanEvent({ ...event, extra });
  },
  // Performance transactions contain the full URLs of requests.
  beforeSendTransaction: cleanEvent,
});
