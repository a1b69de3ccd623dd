import { acquireLock } from '../basics/lock';
import { randomId } from '../basics/randomId';
import { fileStore } from './fileStore';

const TAB_KEY = 'tavix:tab';
const MAX_UPLOAD_MS = 24 * 60 * 60 * 1000;

/** Every tab has its own folder: they share one file store, and another tab may still be uploading its files. */
function readTab() {
  const tab = window.sessionStorage.getItem(TAB_KEY) ?? randomId();
  window.sessionStorage.setItem(TAB_KEY, tab);
  return tab;
}

const everyTab = `${fileStore.cacheDirectory}temporary/`;

export const temporaryFolder = `${everyTab}${readTab()}/`;

// Held until the tab closes, so that other tabs can see which folders are in use.
void acquireLock(temporaryFolder);

export async function findFoldersOfOtherTabs() {
  const { held = [] } = (await navigator.locks?.query()) ?? {};
  return held.map(({ name = '' }) => name).filter((name) => name.startsWith(everyTab) && name !== temporaryFolder);
}

export async function emptyTemporaryFolder() {
  await fileStore.remove(temporaryFolder);
  const forgotten = (await fileStore.list(everyTab)).filter(
    ({ modifiedAt }) => Date.now() - modifiedAt > MAX_UPLOAD_MS,
  );
  await Promise.all(forgotten.map(({ uri }) => fileStore.remove(uri)));
}
