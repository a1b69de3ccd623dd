import { resolve } from 'node:path';

export type Settings = {
  port: number;
  /** Phones that no cable joins to this machine reach it by its address in the network; so does everybody else there. */
  isOpenToNetwork: boolean;
  /** The built web app, answered on every path that nothing else takes. */
  webFolder: string;
  /** The page that holds the document viewer; the app shows it in a frame of its own. */
  viewerPage: string;
  /** Joined to a user's id in the hash that the app sends as `x-mb`; app and service must hold the same word. */
  clientWord: string;
  /** How long an access token is good by itself, in seconds. */
  accessTokenLife: number;
  /** How long a signed storage address works, in seconds. */
  addressLife: number;
  /** Copies that one person may make in a day. */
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
    addressLife: number(env.TAVIX_ADDRESS_LIFE, 3600),
    copiesPerDay: number(env.TAVIX_COPIES_PER_DAY, 500),
  };
}
