const { copyFileSync, readFileSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const { withDangerousMod, withXcodeProject } = require('expo/config-plugins');
const { default: withSharePackage } = require('expo-sharing/app.plugin');

const extension = 'expo-sharing-extension';
const privacyFile = 'PrivacyInfo.xcprivacy';

/** Sets the app's name in the iOS share sheet, and adds the extension's privacy manifest. */
const withOwnFiles = (config) =>
  withDangerousMod(config, [
    'ios',
    (project) => {
      const folder = join(project.modRequest.platformProjectRoot, extension);
      const path = join(folder, 'Info.plist');
      const name = /(<key>CFBundleDisplayName<\/key>\s*<string>)[^<]*/;
      writeFileSync(path, readFileSync(path, 'utf8').replace(name, `$1${config.name}`));
      copyFileSync(join(__dirname, privacyFile), join(folder, privacyFile));
      return project;
    },
  ]);

/** Adds the privacy manifest to the resources of the extension, so that it becomes part of the upload. */
const withPrivacyResource = (config) =>
  withXcodeProject(config, (project) => {
    const xcode = project.modResults;
    const file = xcode.addFile(privacyFile, xcode.findPBXGroupKey({ name: extension }));
    // The project of an earlier run already contains the file.
    if (!file) return project;
    file.uuid = xcode.generateUuid();
    file.group = 'Resources';
    xcode.addToPbxBuildFileSection(file);
    // Not with addToPbxResourcesBuildPhase: that looks for a phase named "Resources", and finds only that of the app.
    const phases = xcode.hash.project.objects.PBXResourcesBuildPhase;
    const { buildPhases } = xcode.pbxTargetByName(extension);
    const resources = buildPhases.map(({ value }) => phases[value]).find(Boolean);
    resources.files.push({ value: file.uuid, comment: `${privacyFile} in Resources` });
    return project;
  });

/**
 * Lets other apps share files with this one. The sharing package accepts only a single scheme, but the app may have
 * several, so they are restored afterwards.
 *
 * @type {import('expo/config-plugins').ConfigPlugin<{ scheme: string; appGroupId: string; mimeTypes: string[] }>}
 */
module.exports = (config, { scheme, appGroupId, mimeTypes }) => {
  const shared = withSharePackage(
    { ...withPrivacyResource(withOwnFiles(config)), scheme },
    {
      ios: { enabled: true, appGroupId, activationRule: { supportsFileWithMaxCount: 1, supportsImageWithMaxCount: 1 } },
      android: { enabled: true, singleShareMimeTypes: mimeTypes },
    },
  );
  return { ...shared, scheme: config.scheme };
};
