/*
 * Records sessions with LogRocket and strips network data first. Call init before identify, which
 * starts a new session with the application name that init has stored.
 */
import LogRocket from '@logrocket/react-native';
import type { SessionReplay } from './telemetry.types';

let application = '';

type Options = Parameters<typeof LogRocket.init>[1];

/** Records only the URL of requests, without its query: everything else may contain tokens or signed links. */
const options: Options = {
  network: {
    requestSanitizer: (request) => ({ ...request, url: request.url.split('?')[0], headers: {}, body: undefined }),
    responseSanitizer: () => null,
  },
  forceCleanStart: true,
};

export const sessionReplay: SessionReplay = {
  init(name) {
    application = name;
    LogRocket.init(application, options);
  },
  identify({ id = '', name, email }) {
    // Name and email are passed on only if neither is empty; otherwise, the ID goes alone.
    LogRocket.identify(id, name && email ? { name, email } : undefined);
    void LogRocket.startNewSession(application, options);
  },
  tagPage: (screenName) => LogRocket.tagPage(screenName),
  track: (name, attributes) => LogRocket.track(name, attributes as Parameters<typeof LogRocket.track>[1]),
  getSessionURL() {
    let url: string | undefined;
    LogRocket.getSessionURL((found) => {
      url = found;
    });
    // Read right after the call, so it is undefined unless the callback has already run.
    return url;
  },
  createMiddleware: (sanitizers) => LogRocket.reduxMiddleware(sanitizers),
};
