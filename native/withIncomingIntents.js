const { copyFileSync } = require('node:fs');
const { dirname, join } = require('node:path');
const { withMainActivity } = require('expo/config-plugins');

/** The generated activity is built on ours, which looks at every intent first. */
const changes = [
  ['MainActivity : ReactActivity()', 'MainActivity : IncomingActivity()'],
  ['super.onCreate(null)', 'super.onCreate(savedInstanceState)'],
];

/** @type {import('expo/config-plugins').ConfigPlugin} */
exports.withIncomingIntents = (config) =>
  withMainActivity(config, (project) => {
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
