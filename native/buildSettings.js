const { createHash } = require('node:crypto');
const { readFileSync, rmSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const { withDangerousMod } = require('expo/config-plugins');
const { isForDevelopers, refuse } = require('./checkBuildSettings');

const ownNames = /^(EXPO_PUBLIC_|TAVIX_SECRET_|GOOGLE_SERVICES_|FACEBOOK_|BRANCH_KEY$|BUILD_NUMBER$)/;
/** Set by Expo itself, and only while it bundles. */
const foreignName = 'EXPO_PUBLIC_PROJECT_ROOT';

/**
 * Equal for equal settings, and reveals none of them.
 *
 * @param {NodeJS.ProcessEnv} settings
 */
exports.hashSettings = (settings) => {
  const own = Object.keys(settings).filter((name) => ownNames.test(name) && name !== foreignName && settings[name]);
  const entries = own.sort().map((name) => [name, settings[name]]);
  return createHash('sha256').update(JSON.stringify(entries)).digest('hex');
};

/** Developers may change theirs at any time. */
const markOf = (settings) => (isForDevelopers(settings) ? 'development' : exports.hashSettings(settings));

const readMark = (path) => {
  try {
    return readFileSync(path, 'utf8');
  } catch {
    return undefined;
  }
};

const fileName = '.build-settings';

/**
 * Leaves a mark in both native projects that tells which settings they were written with.
 *
 * @type {import('expo/config-plugins').ConfigPlugin}
 */
exports.withSettingsMark = (config) => {
  const leaveMark = (project) => {
    const folder = project.modRequest.platformProjectRoot;
    const path = join(folder, fileName);
    const mark = markOf(process.env);
    // Gradle bundles the scripts again when they change, and not when only the settings do.
    if (readMark(path) !== mark) rmSync(join(folder, 'app/build'), { recursive: true, force: true });
    writeFileSync(path, mark);
    return project;
  };
  return withDangerousMod(withDangerousMod(config, ['android', leaveMark]), ['ios', leaveMark]);
};

/**
 * Gradle and Xcode read the settings once more while they build, perhaps without the shell in which they were set: the app
 * would then look for a developer's service, and lock its store with a key that everybody can read.
 *
 * @param {string} root
 * @param {NodeJS.ProcessEnv} settings
 */
exports.checkSettingsMark = (root, settings) => {
  const isNativeBuild = process.argv[1]?.endsWith('getAppConfig.js');
  // Xcode names the folder of its pods to every script.
  const folder = settings.PODS_ROOT ? 'ios' : 'android';
  if (!isNativeBuild || readMark(join(root, folder, fileName)) === markOf(settings)) return;
  refuse(`has other settings than "expo prebuild" had for ${folder}/: keep them in .env, and run that again`);
};
