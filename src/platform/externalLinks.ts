import { Linking } from 'react-native';

// Links also come from documents and comments, so schemes that run code, such as `javascript:`, are blocked.
const ALLOWED = /^(https?|mailto|tel|sms|market|itms-apps|app-settings|tavix):/i;

/** Resolves to true if the link was opened. */
export async function openExternalLink(url: string) {
  if (!ALLOWED.test(url.trim())) return false;
  try {
    await Linking.openURL(url.trim());
    return true;
  } catch {
    return false;
  }
}
