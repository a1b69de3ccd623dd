import { type ComponentType, lazy } from 'react';
import { developmentPath } from '@/platform/arrivals/developmentPath';

/**
 * Pages by URL path, shown instead of the app in browsers. The bundler only replaces the literal name of the setting,
 * and then leaves the pages out of production builds.
 */
const developmentPages: Record<string, ComponentType> =
  process.env.EXPO_PUBLIC_ENV === 'production'
    ? {}
    : {
        '/gallery': lazy(() => import('./gallery/Gallery').then(({ Gallery }) => ({ default: Gallery }))),
        '/playground': lazy(() =>
          import('./playground/Playground').then(({ Playground }) => ({ default: Playground })),
        ),
      };

export const DevelopmentPage: ComponentType | undefined = developmentPages[developmentPath];
