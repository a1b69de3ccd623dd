/**
 * Builds the messages for each cloud provider from two names, because files in Google Drive belong
 * to a Google account. The results are looked up by a document's `service`, so the keys must match
 * its values.
 */
const forProvider = (name: string, account: string) => ({
  name,
  deniedTitle: `${name} access denied`,
  denied: `We're having trouble accessing your ${name} file. Please sign in to ${name} again and grant the necessary permissions when prompted.`,
  expired: `This ${account} account's sign-in session has been expired.\nPlease re-sign in to continue.`,
});

export const cloudTexts = {
  google: forProvider('Google Drive', 'Google'),
  dropbox: forProvider('Dropbox', 'Dropbox'),
};

export const DOWNLOAD_FAILED = 'Failed to download the file. Please try again!';
export const NOT_FOUND = 'We couldn’t find your document';
