const { readFileSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const { withDangerousMod } = require('expo/config-plugins');
const { default: withSharePackage } = require('expo-sharing/app.plugin');

/** Sets the app's name in the iOS share sheet. */
const withOwnName = (config) =>
  withDangerousMod(config, [
    'ios',
    (project) => {
      const path = join(project.modRequest.platformProjectRoot, 'expo-sharing-extension/Info.plist');
      const name = /(<key>CFBundleDisplayName<\/key>\s*<string>)[^<]*/;
      writeFileSync(path, readFileSync(path, 'utf8').replace(name, `$1${config.name}`));
      return project;
    },
  ]);

/**
 * Lets other apps share files with this one. The sharing package accepts only a single scheme, but the app may have
 * several, so they are restored afterwards.
 *
 * @type {import('expo/config-plugins').ConfigPlugin<{ scheme: string; appGroupId: string; mimeTypes: string[] }>}
 */
module.exports = (config, { scheme, appGroupId, mimeTypes }) => {
  const shared = withSharePackage(
    { ...withOwnName(config), scheme },
    {
      ios: { enabled: true, appGroupId, activationRule: { supportsFileWithMaxCount: 1, supportsImageWithMaxCount: 1 } },
      android: { enabled: true, singleShareMimeTypes: mimeTypes },
    },
  );
  return { ...shared, scheme: config.scheme };
};
