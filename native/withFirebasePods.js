const { withPodfile } = require('expo/config-plugins');

const SETTING = '$RNFirebaseDisableSPM = true';

/**
 * As Swift packages, which it prefers, Firebase refuses the static linking that its pods need.
 *
 * @type {import('expo/config-plugins').ConfigPlugin}
 */
exports.withFirebasePods = (config) =>
  withPodfile(config, (project) => {
    const podfile = project.modResults;
    if (!podfile.contents.includes(SETTING)) podfile.contents = `${SETTING}\n${podfile.contents}`;
    return project;
  });
