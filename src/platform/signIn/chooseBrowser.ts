import { getCustomTabsSupportingBrowsersAsync } from 'expo-web-browser';
import { isAndroid } from '../platformInfo';

/** Returns options that open a sign-in page in a browser. Without them, Android may open it in another app. */
export async function chooseBrowser() {
  if (!isAndroid) return {};
  const { preferredBrowserPackage, browserPackages } = await getCustomTabsSupportingBrowsersAsync();
  return { browserPackage: preferredBrowserPackage ?? browserPackages[0] };
}
