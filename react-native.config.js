// Gradle asks for this file alone, without Expo, which else reads the settings that are kept in .env.
require('@expo/env').load(__dirname, { silent: true });
const { unlinkedPackages } = require('./native/outsideServices');

const unlinked = { platforms: { android: null, ios: null } };

module.exports = { dependencies: Object.fromEntries(unlinkedPackages.map((name) => [name, unlinked])) };
