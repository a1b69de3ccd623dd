import type { ComponentType, PropsWithChildren } from 'react';

export interface ReportedUser {
  id: string;
  email: string;
  username: string;
}

export interface Breadcrumb {
  category?: string;
  message?: string;
  type?: string;
  data?: Record<string, unknown>;
}

export interface ReporterSettings {
  environment: string;
  /** Requests to this URL leave no automatic breadcrumb, since the app adds more detailed ones itself. */
  describedUrl: string;
  /** Called for every event, right before it is sent. */
  getSessionUrl(): string | undefined;
}

export interface ErrorReporter {
  init(dsn: string, settings: ReporterSettings): void;
  captureException(error: unknown): void;
  addBreadcrumb(breadcrumb: Breadcrumb): void;
  setUser(user: ReportedUser | null): void;
  setExtra(name: string, value: unknown): void;
  wrap<Properties extends object>(root: ComponentType<Properties>): ComponentType<Properties>;
  /** Wraps the whole app and records touches as breadcrumbs, if the reporter supports that. */
  TouchEventBoundary: ComponentType<PropsWithChildren>;
}
