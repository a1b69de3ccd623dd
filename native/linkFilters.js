/** Paths of the web app that the app can open. All others, such as the sign-in page, stay in the browser. */
const linkPaths = [
  // Invitations: /?token=…
  { path: '' },
  { pathPrefix: 'viewer/' },
  { pathPrefix: 'sign-in/' },
  { pathPrefix: 'sign-up/' },
  { pathPrefix: 'open-form' },
  { pathPattern: 'zurava/.*/documents/.*' },
  { path: 'notifications/general' },
  { path: 'notifications/invites' },
  { path: 'notifications/requests' },
];

const filterFor = (data) => ({ action: 'VIEW', autoVerify: true, category: ['DEFAULT', 'BROWSABLE'], data });

/**
 * Intent filters for links. Android sends every matching URL to the app, even if the app itself opens it.
 *
 * @param {URL | undefined} webApp
 * @param {string[]} linkServiceHosts Every URL of these hosts is a link to the app.
 */
exports.linkFilters = (webApp, linkServiceHosts) => {
  const filters = linkServiceHosts.map((host) => filterFor([{ scheme: 'https', host }]));
  if (!webApp) return filters;
  const base = webApp.pathname.replace(/\/*$/, '/');
  const paths = linkPaths.map((each) =>
    Object.fromEntries(Object.entries(each).map(([kind, path]) => [kind, `${base}${path}`])),
  );
  return [filterFor(paths.map((path) => ({ scheme: 'https', host: webApp.hostname, ...path }))), ...filters];
};
