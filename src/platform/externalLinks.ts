import { Linking } from 'react-native';

// Links come from documents and comments too: an address that runs something instead of leading somewhere stays shut.
const ALLOWED = /^(https?|mailto|tel|sms|market|itms-apps|app-settings|tavix):/i;

/** Answers whether the link was opened. */
export async function openExternalLink(address: string) {
  if (!ALLOWED.test(address.trim())) return false;
  try {
    await Linking.openURL(address.trim());
    return true;
  } catch {
    return false;
  }
}
