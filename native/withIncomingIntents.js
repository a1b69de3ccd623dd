const { copyFileSync } = require('node:fs');
const { dirname, join } = require('node:path');
const { withAndroidManifest, withMainActivity, AndroidConfig } = require('expo/config-plugins');

/** Whatever else of the phone's settings changes, Android would close the open document and start the activity anew. */
const withLastingActivity = (config) =>
  withAndroidManifest(config, (project) => {
    const { $: activity } = AndroidConfig.Manifest.getMainActivityOrThrow(project.modResults);
    const known = activity['android:configChanges'].split('|');
    const changes = new Set([...known, 'fontScale', 'density', 'locale', 'layoutDirection']);
    activity['android:configChanges'] = [...changes].join('|');
    return project;
  });

/** The generated activity is built on ours, which looks at every intent first. */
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
