/** The address with which the page was loaded: it is read by several, and a link is taken out of it. For `.web` twins. */
const loaded = new URL(window.location.href);

export const loadedPath = loaded.pathname;

const developmentSettings = ['platform', 'transitions'] as const;

/** Written into the address once (`?platform=ios`) and kept for the tab, so that it survives reloads. */
export function readTabSetting(name: (typeof developmentSettings)[number]) {
  const key = `tavix:${name}`;
  const asked = loaded.searchParams.get(name);
  if (asked) window.sessionStorage.setItem(key, asked);
  return window.sessionStorage.getItem(key);
}

/** What is left of the address without the settings, if that leads anywhere. */
export function readLoadedLink() {
  const link = new URL(loaded);
  for (const name of developmentSettings) link.searchParams.delete(name);
  return link.pathname === '/' && !link.search ? null : link.href;
}
