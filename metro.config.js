const { spawnSync } = require('node:child_process');
const { watch } = require('node:fs');
const { join } = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');
const { hashSettings } = require('./native/settingsFingerprint');

/** Runs in a separate process, so that an error doesn't stop the bundler. */
const buildPages = () => spawnSync(process.execPath, ['scripts/pages.mjs'], { cwd: __dirname, stdio: 'inherit' });

/** Builds the app's HTML pages, again whenever their sources change, because Metro doesn't watch those. */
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
  // Metro inlines the settings, so its cache must not return files with the settings of another build.
  config.cacheVersion = hashSettings(process.env);
  // The viewer page is an asset of the app on phones.
  config.resolver.assetExts.push('html');
  // Phones load a module when it is first used. Otherwise, the first screen would wait for nearly all of them.
  config.transformer.getTransformOptions = async (_entryPoints, { platform }) => ({
    transform: { experimentalImportSupport: true, inlineRequires: platform !== 'web' },
  });
  config.resolver.resolveRequest = (context, name, platform) => {
    // Sentry's session replay is never used.
    if (name.startsWith('@sentry-internal/replay')) return { type: 'empty' };
    // The app only parses and prints queries. The code to execute them would make the bundle much larger.
    return context.resolveRequest(context, name === 'graphql' ? 'graphql/language' : name, platform);
  };
  return config;
};
