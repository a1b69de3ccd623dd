import type { Middleware } from '@reduxjs/toolkit';

export type Attributes = Record<string, unknown>;

export interface Person {
  id: string;
  email: string;
  name: string;
}

/** No method blocks: callers don't wait for the result. */
export interface CrashReporter {
  /** Called with empty strings after sign-out. */
  setUser(person: Person): void;
  log(line: string): void;
  recordError(error: unknown): void;
}

export interface Analytics {
  logScreen(name: string): void;
  logEvent(name: string, attributes: Attributes): void;
}

export interface Engagement {
  changeUser(person: { id?: string; email?: string; firstName: string; lastName: string }): void;
  logEvent(name: string, attributes: Attributes): void;
  /** Resolves to the link in the push message that started the app, if there is one. */
  getLaunchLink(): Promise<string | undefined>;
}

export interface Advertising {
  initialize(): void;
  /** On iOS, whether the user allows tracking. */
  setTracking(isEnabled: boolean): void;
}

export interface ReplaySanitizers {
  stateSanitizer(state: unknown): object;
  actionSanitizer(action: unknown): object;
}

export interface SessionReplay {
  init(application: string): void;
  /** Contains only the ID if nobody is signed in. */
  identify(person: Partial<Person>): void;
  tagPage(screenName: string): void;
  track(name: string, attributes: Attributes): void;
  /** Returns undefined until the session has a URL. */
  getSessionURL(): string | undefined;
  createMiddleware(sanitizers: ReplaySanitizers): Middleware;
}

export interface Telemetry {
  crashReporter: CrashReporter;
  analytics: Analytics;
  engagement: Engagement;
  advertising: Advertising;
  sessionReplay: SessionReplay;
}
