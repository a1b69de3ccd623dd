import { type ComponentType, lazy } from 'react';
import { developmentPath } from '@/platform/developmentPath';

/** Opened by their path in the browser, in place of the navigator; nobody else loads them. */
const developmentPages: Record<string, ComponentType> = {
  '/gallery': lazy(() => import('./gallery/Gallery').then(({ Gallery }) => ({ default: Gallery }))),
  '/playground': lazy(() => import('./playground/Playground').then(({ Playground }) => ({ default: Playground }))),
};

export const DevelopmentPage: ComponentType | undefined = developmentPages[developmentPath];
