import { setStringAsync } from 'expo-clipboard';

/** Answers whether the text lies in the clipboard: a browser may refuse. */
export async function copyText(text: string) {
  try {
    return await setStringAsync(text);
  } catch {
    return false;
  }
}
