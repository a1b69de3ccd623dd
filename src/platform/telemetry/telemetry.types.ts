import type { Middleware } from '@reduxjs/toolkit';

export type Attributes = Record<string, unknown>;

export interface Person {
  id: string;
  email: string;
  name: string;
}

/** All are called and not waited for. */
export interface CrashReporter {
  /** Empty texts after a sign-out. */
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
  /** The link of its push message that started the app, if one did. */
  getLaunchLink(): Promise<string | undefined>;
}

export interface Advertising {
  initialize(): void;
  /** Whether the person may be followed, on iOS. */
  setTracking(isEnabled: boolean): void;
}

export interface ReplaySanitizers {
  stateSanitizer(state: unknown): object;
  actionSanitizer(action: unknown): object;
}

export interface SessionReplay {
  init(application: string): void;
  /** Only the id where nobody is signed in. */
  identify(person: Partial<Person>): void;
  tagPage(screenName: string): void;
  track(name: string, attributes: Attributes): void;
  /** None while the session has no address yet. */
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
