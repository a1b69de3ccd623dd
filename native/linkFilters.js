/** The addresses of the web app that the app itself can show. All others, such as the sign-in page, are the browser's. */
const linkPaths = [
  // Invitations have only a question after it.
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
 * Android gives the app every address that fits one of these, also when the app itself opens it.
 *
 * @param {URL | undefined} webApp
 * @param {string[]} linkServiceHosts All of their addresses are links for the app.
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
