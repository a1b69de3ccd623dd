const { createHash } = require('node:crypto');
const { readFileSync, rmSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const { withDangerousMod } = require('expo/config-plugins');
const { isForDevelopers, refuse } = require('./checkBuildSettings');

const ownNames = /^(EXPO_PUBLIC_|TAVIX_SECRET_|GOOGLE_SERVICES_|FACEBOOK_|BRANCH_KEY$|BUILD_NUMBER$)/;
/** Excluded, because Expo sets it only while bundling. */
const expoName = 'EXPO_PUBLIC_PROJECT_ROOT';

/**
 * A hash of all settings of a build. Secrets can't be read from it.
 *
 * @param {NodeJS.ProcessEnv} settings
 */
exports.hashSettings = (settings) => {
  const own = Object.keys(settings).filter((name) => ownNames.test(name) && name !== expoName && settings[name]);
  const entries = own.sort().map((name) => [name, settings[name]]);
  return createHash('sha256').update(JSON.stringify(entries)).digest('hex');
};

/** Development builds share one fingerprint, so that their settings may change between builds. */
const fingerprintOf = (settings) => (isForDevelopers(settings) ? 'development' : exports.hashSettings(settings));

const readFingerprint = (path) => {
  try {
    return readFileSync(path, 'utf8');
  } catch {
    return undefined;
  }
};

const fileName = '.build-settings';

/**
 * Saves the fingerprint of the settings in both generated projects.
 *
 * @type {import('expo/config-plugins').ConfigPlugin}
 */
exports.withSettingsFingerprint = (config) => {
  const writeFingerprint = (project) => {
    const folder = project.modRequest.platformProjectRoot;
    const path = join(folder, fileName);
    const fingerprint = fingerprintOf(process.env);
    // Gradle would reuse the bundled scripts, although the old settings are written into them.
    if (readFingerprint(path) !== fingerprint) rmSync(join(folder, 'app/build'), { recursive: true, force: true });
    writeFileSync(path, fingerprint);
    return project;
  };
  return withDangerousMod(withDangerousMod(config, ['android', writeFingerprint]), ['ios', writeFingerprint]);
};

/**
 * Gradle and Xcode read the settings again while they build. If the settings are missing then, a production build would
 * connect to a developer's service and encrypt its data with the key from the sources. So the build stops.
 *
 * @param {string} root
 * @param {NodeJS.ProcessEnv} settings
 */
exports.checkSettingsFingerprint = (root, settings) => {
  const isNativeBuild = process.argv[1]?.endsWith('getAppConfig.js');
  // Only Xcode sets PODS_ROOT.
  const folder = settings.PODS_ROOT ? 'ios' : 'android';
  if (!isNativeBuild || readFingerprint(join(root, folder, fileName)) === fingerprintOf(settings)) return;
  refuse(`has other settings than "expo prebuild" had for ${folder}/: keep them in .env, and run that again`);
};
