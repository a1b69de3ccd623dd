module.exports = (api) => {
  const platform = api.caller((caller) => caller?.platform);
  const isTest = api.env('test');
  // Makes the browser bundle smaller by omitting data that only native code needs. Not in tests, because listing the
  // plugin explicitly makes them ten times slower.
  const worklets =
    platform === 'web' && !isTest ? { omitNativeOnlyData: true, substituteWebPlatformChecks: true } : undefined;
  return {
    presets: [['babel-preset-expo', worklets ? { worklets: false, reanimated: false } : {}]],
    plugins: worklets ? [['react-native-worklets/plugin', worklets]] : [],
  };
};
