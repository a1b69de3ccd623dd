import { resolve } from 'node:path';

export type Settings = {
  port: number;
  /** Accepts connections from the local network, for testing on phones without a USB cable. */
  isOpenToNetwork: boolean;
  /** Folder of the built web app, which is served on all paths without a route. */
  webFolder: string;
  /** HTML file of the document viewer, which the app shows in an iframe or web view. */
  viewerPage: string;
  /** Secret that is hashed together with the user's id in the `x-mb` header. Must be the same in the app. */
  clientWord: string;
  /** In seconds. */
  accessTokenLife: number;
  /** Lifetime of signed storage URLs, in seconds. */
  urlLifetime: number;
  copiesPerDay: number;
};

const number = (value: string | undefined, otherwise: number) => (value ? Number(value) : otherwise);

export function readSettings(env: NodeJS.ProcessEnv = process.env): Settings {
  return {
    port: number(env.PORT, 8300),
    isOpenToNetwork: env.TAVIX_OPEN_TO_NETWORK === '1',
    webFolder: resolve(env.TAVIX_WEB_FOLDER ?? 'build/web'),
    viewerPage: resolve(env.TAVIX_VIEWER_PAGE ?? 'build/viewer-page-online.html'),
    clientWord: env.EXPO_PUBLIC_CLIENT_WORD ?? 'tavix-mobile',
    accessTokenLife: number(env.TAVIX_ACCESS_TOKEN_LIFE, 3600),
    urlLifetime: number(env.TAVIX_URL_LIFETIME, 3600),
    copiesPerDay: number(env.TAVIX_COPIES_PER_DAY, 500),
  };
}
