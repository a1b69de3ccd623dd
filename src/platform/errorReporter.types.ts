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
  /** The address whose own requests leave no breadcrumb, since they are described more fully elsewhere. */
  describedAddress: string;
  /** Read for every event when it is sent. */
  getSessionAddress(): string | undefined;
}

export interface ErrorReporter {
  init(dsn: string, settings: ReporterSettings): void;
  captureException(error: unknown): void;
  addBreadcrumb(breadcrumb: Breadcrumb): void;
  setUser(user: ReportedUser | null): void;
  setExtra(name: string, value: unknown): void;
  wrap<Properties extends object>(root: ComponentType<Properties>): ComponentType<Properties>;
  /** Surrounds the whole app and records touches as breadcrumbs, where the reporter can. */
  TouchEventBoundary: ComponentType<PropsWithChildren>;
}
