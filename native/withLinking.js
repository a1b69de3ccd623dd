const { withPodfile, withSettingsGradle } = require('expo/config-plugins');
const { unlinkedPackages } = require('./outsideServices');

const names = unlinkedPackages.map((name) => `'${name}'`).join(', ');

/** Replaces text in a generated file, unless an earlier run has already done so. */
const change = (file, text, changed) => {
  if (!file.contents.includes(changed)) file.contents = file.contents.replace(text, changed);
};

/**
 * Excludes the native packages of unused services from Expo's autolinking, too, which ignores react-native.config.js.
 *
 * @type {import('expo/config-plugins').ConfigPlugin}
 */
exports.withLinking = (config) => {
  const withPods = withPodfile(config, (project) => {
    change(project.modResults, /use_expo_modules!.*/, `use_expo_modules!(exclude: [${names}])`);
    return project;
  });
  return withSettingsGradle(withPods, (project) => {
    const modules = 'expoAutolinking.useExpoModules()';
    change(project.modResults, modules, `expoAutolinking.exclude = [${names}]\n${modules}`);
    return project;
  });
};
