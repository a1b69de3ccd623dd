const { readFileSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const { withDangerousMod } = require('expo/config-plugins');
const { default: withSharePackage } = require('expo-sharing/app.plugin');

/** The name under which the app stands among those that a file can be shared with. */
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
 * Lets other apps share files with this one. The package writes the scheme into both projects as a text, and the app may
 * have several.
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
