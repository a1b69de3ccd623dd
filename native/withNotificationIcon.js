const { copyFileSync, mkdirSync } = require('node:fs');
const { dirname, join } = require('node:path');
const { withAndroidColors, withDangerousMod, AndroidConfig } = require('expo/config-plugins');

/**
 * What Android shows in its bar beside a push message: it takes only the outline, and draws a square without one. The
 * names are those that the messaging package refers to.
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
