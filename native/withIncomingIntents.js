const { copyFileSync } = require('node:fs');
const { dirname, join } = require('node:path');
const { withAndroidManifest, withMainActivity, AndroidConfig } = require('expo/config-plugins');

/**
 * By default, Android restarts the activity when one of these system settings changes, which would close the open
 * document.
 */
const withLastingActivity = (config) =>
  withAndroidManifest(config, (project) => {
    const { $: activity } = AndroidConfig.Manifest.getMainActivityOrThrow(project.modResults);
    const known = activity['android:configChanges'].split('|');
    const changes = new Set([...known, 'fontScale', 'density', 'locale', 'layoutDirection']);
    activity['android:configChanges'] = [...changes].join('|');
    return project;
  });

/** Makes the generated activity extend `IncomingActivity`, which checks every intent first. */
const changes = [
  ['MainActivity : ReactActivity()', 'MainActivity : IncomingActivity()'],
  ['super.onCreate(null)', 'super.onCreate(savedInstanceState)'],
];

/** @type {import('expo/config-plugins').ConfigPlugin} */
exports.withIncomingIntents = (config) =>
  withMainActivity(withLastingActivity(config), (project) => {
    const { modRequest, modResults } = project;
    for (const [generated, ours] of changes) {
      if (!modResults.contents.includes(generated) && !modResults.contents.includes(ours)) {
        throw new Error(`The generated activity has no "${generated}"`);
      }
      modResults.contents = modResults.contents.replace(generated, ours);
    }
    copyFileSync(
      join(modRequest.projectRoot, 'native/IncomingActivity.kt'),
      join(dirname(modResults.path), 'IncomingActivity.kt'),
    );
    return project;
  });
