module.exports = (api) => {
  const platform = api.caller((caller) => caller?.platform);
  const isTest = api.env('test');
  // Smaller in the browser, where no native half reads the workletised sources. Listed by hand it makes unit tests ten times slower.
  const worklets =
    platform === 'web' && !isTest ? { omitNativeOnlyData: true, substituteWebPlatformChecks: true } : undefined;
  return {
    presets: [['babel-preset-expo', worklets ? { worklets: false, reanimated: false } : {}]],
    plugins: worklets ? [['react-native-worklets/plugin', worklets]] : [],
  };
};
