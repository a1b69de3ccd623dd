// Gradle reads this file without Expo, which otherwise loads .env.
require('@expo/env').load(__dirname, { silent: true });
const { unlinkedPackages } = require('./native/outsideServices');

const unlinked = { platforms: { android: null, ios: null } };

module.exports = { dependencies: Object.fromEntries(unlinkedPackages.map((name) => [name, unlinked])) };
