import { setStringAsync } from 'expo-clipboard';

/** Resolves to false if the browser denies access to the clipboard. */
export async function copyText(text: string) {
  try {
    return await setStringAsync(text);
  } catch {
    return false;
  }
}
