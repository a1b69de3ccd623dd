import { Linking } from 'react-native';

// Links also come from documents and comments, so schemes that run code, such as `javascript:`, are blocked.
const ALLOWED = /^(https?|mailto|tel|sms|market|itms-apps|app-settings|tavix):/i;

/** Resolves to true if the link was opened. */
export async function openExternalLink(address: string) {
  if (!ALLOWED.test(address.trim())) return false;
  try {
    await Linking.openURL(address.trim());
    return true;
  } catch {
    return false;
  }
}
