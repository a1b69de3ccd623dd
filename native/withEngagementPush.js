const { withAndroidManifest } = require('expo/config-plugins');

/**
 * Android delivers Firebase messages to only one service. Removes that of the Firebase package, so that Braze's
 * receives them. The package still gets all messages through its broadcast receiver, but no events for new tokens,
 * which the app doesn't use.
 *
 * @type {import('expo/config-plugins').ConfigPlugin}
 */
module.exports = (config) =>
  withAndroidManifest(config, (project) => {
    const { manifest } = project.modResults;
    manifest.$['xmlns:tools'] = 'http://schemas.android.com/tools';
    const [application] = manifest.application;
    const name = 'io.invertase.firebase.messaging.ReactNativeFirebaseMessagingService';
    const others = (application.service ?? []).filter((service) => service.$['android:name'] !== name);
    application.service = [...others, { $: { 'android:name': name, 'tools:node': 'remove' } }];
    return project;
  });
