import { getCustomTabsSupportingBrowsersAsync } from 'expo-web-browser';
import { isAndroid } from './platformInfo';

/** Names the browser for a sign-in page: without a name, Android gives the page to any app that claims its address. */
export async function chooseBrowser() {
  if (!isAndroid) return {};
  const { preferredBrowserPackage, browserPackages } = await getCustomTabsSupportingBrowsersAsync();
  return { browserPackage: preferredBrowserPackage ?? browserPackages[0] };
}
