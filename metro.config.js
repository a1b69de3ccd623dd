const { spawnSync } = require('node:child_process');
const { watch } = require('node:fs');
const { join } = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');
const { hashSettings } = require('./native/settingsFingerprint');

/** In a process of its own, whose failure doesn't end a bundler that is running. */
const buildPages = () => spawnSync(process.execPath, ['scripts/pages.mjs'], { cwd: __dirname, stdio: 'inherit' });

/** The bundler can't know from which sources the pages are built that phones carry inside the app. */
async function keepPagesBuilt() {
  if (buildPages().status !== 0) throw new Error("The app's pages couldn't be built.");
  const { pageSources } = await import('./scripts/toolbox.mjs');
  let timer;
  for (const source of pageSources) {
    watch(join(__dirname, source), { recursive: true, persistent: false }, () => {
      clearTimeout(timer);
      timer = setTimeout(buildPages, 200).unref();
    });
  }
}

module.exports = async () => {
  await keepPagesBuilt();
  const config = getDefaultConfig(__dirname);
  // The bundler writes the settings into the scripts. Its cache must not return scripts with the settings of another build.
  config.cacheVersion = hashSettings(process.env);
  // The viewer page, which phones carry inside the app.
  config.resolver.assetExts.push('html');
  // The app only reads and prints queries: what runs them on a service would be a good part of its scripts.
  config.resolver.resolveRequest = (context, name, platform) =>
    context.resolveRequest(context, name === 'graphql' ? 'graphql/language' : name, platform);
  return config;
};
