const { withPodfile, withSettingsGradle } = require('expo/config-plugins');
const { unlinkedPackages } = require('./outsideServices');

const names = unlinkedPackages.map((name) => `'${name}'`).join(', ');

/** Changes a generated file once, also when it is generated over an earlier one. */
const change = (file, text, changed) => {
  if (!file.contents.includes(changed)) file.contents = file.contents.replace(text, changed);
};

/**
 * What react-native.config.js leaves out may still have a part among Expo's modules, which are listed apart.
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
