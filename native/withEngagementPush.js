const { withAndroidManifest } = require('expo/config-plugins');

/**
 * Android gives the messages of Google's service to one receiver. The engagement service's passes on what isn't for it; the
 * other package's only hears of new tokens, which nobody here asks for.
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
