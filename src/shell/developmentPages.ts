import { type ComponentType, lazy } from 'react';
import { developmentPath } from '@/platform/developmentPath';

/**
 * Opened by their path in the browser, in place of the navigator. The bundler only recognizes the literal name of the
 * setting, and then leaves the pages out of production builds.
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
