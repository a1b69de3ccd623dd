const { copyFileSync, mkdirSync } = require('node:fs');
const { dirname, join } = require('node:path');
const { withAndroidColors, withDangerousMod, AndroidConfig } = require('expo/config-plugins');

/**
 * Sets the icon of push messages in Android's status bar. Only its outline is shown, so the app icon would appear as a
 * square. The messaging package requires these resource names.
 *
 * @type {import('expo/config-plugins').ConfigPlugin<{ icon: string; color: string }>}
 */
exports.withNotificationIcon = (config, { icon, color }) => {
  const withColor = withAndroidColors(config, (project) => {
    project.modResults = AndroidConfig.Colors.assignColorValue(project.modResults, {
      name: 'notification_icon_color',
      value: color,
    });
    return project;
  });
  return withDangerousMod(withColor, [
    'android',
    (project) => {
      const { projectRoot, platformProjectRoot } = project.modRequest;
      const target = join(platformProjectRoot, 'app/src/main/res/drawable-xxxhdpi/notification_icon.png');
      mkdirSync(dirname(target), { recursive: true });
      copyFileSync(join(projectRoot, icon), target);
      return project;
    },
  ]);
};
