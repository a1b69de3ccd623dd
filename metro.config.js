const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
// The viewer page, which phones carry inside the app.
config.resolver.assetExts.push('html');

module.exports = config;
