/** The URL at page load. Kept because several modules read it, and links are removed from the current URL. Web only. */
const loaded = new URL(window.location.href);

export const loadedPath = loaded.pathname;

const developmentSettings = ['platform', 'transitions'] as const;

/**
 * Reads a developer setting from the URL, such as `?platform=ios`, and keeps it in this tab's session storage, so that
 * it survives reloads.
 */
export function readTabSetting(name: (typeof developmentSettings)[number]) {
  const key = `tavix:${name}`;
  const asked = loaded.searchParams.get(name);
  if (asked) window.sessionStorage.setItem(key, asked);
  return window.sessionStorage.getItem(key);
}

/** Returns the loaded URL without the developer settings, or null if it is just the start page. */
export function readLoadedLink() {
  const link = new URL(loaded);
  for (const name of developmentSettings) link.searchParams.delete(name);
  return link.pathname === '/' && !link.search ? null : link.href;
}
