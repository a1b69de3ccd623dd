const { unlinkedPackages } = require('./native/outsideServices');

const unlinked = { platforms: { android: null, ios: null } };

module.exports = { dependencies: Object.fromEntries(unlinkedPackages.map((name) => [name, unlinked])) };
