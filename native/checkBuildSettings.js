const { findMissingSetting } = require('./outsideServices');

const refuse = (reason) => {
  throw new Error(`This build for phones ${reason}.`);
};
exports.refuse = refuse;

/** Default key. Unsafe for releases, because it is in the source code. */
const developmentKey = 'tavix-development-storage';

/** @param {NodeJS.ProcessEnv} settings */
exports.isForDevelopers = ({ EXPO_PUBLIC_ENV }) => !EXPO_PUBLIC_ENV || EXPO_PUBLIC_ENV === 'development';

const urlNames = /_(SERVICE|URL|HOST|END_POINT)$/;
const isEncrypted = (url) => /^(https|wss):\/\//i.test(url);
const isOpen = (url) => /^(http|ws):/i.test(url);

/**
 * Throws if a setting of a release build is missing or wrong. Development builds have defaults.
 *
 * @param {NodeJS.ProcessEnv} settings
 */
exports.checkBuildSettings = (settings) => {
  if (exports.isForDevelopers(settings)) return;
  const { EXPO_PUBLIC_ENV: name, EXPO_PUBLIC_SERVICE: service, BUILD_NUMBER: number } = settings;
  const { TAVIX_SECRET_STORAGE_KEY: key } = settings;
  if (name !== 'production' && name !== 'staging') refuse(`is for an unknown EXPO_PUBLIC_ENV: ${name}`);
  if (key?.length !== 25 || key === developmentKey) {
    refuse('needs a storage key of its own, of 25 characters: TAVIX_SECRET_STORAGE_KEY');
  }
  if (!service) refuse('needs the URL of its service: EXPO_PUBLIC_SERVICE');
  const wrong = Object.entries(settings).find(
    ([setting, value]) =>
      value && setting.startsWith('EXPO_PUBLIC_') && (urlNames.test(setting) ? !isEncrypted(value) : isOpen(value)),
  );
  if (wrong) refuse(`takes only URLs that start with https:// or wss://: ${wrong[0]}`);
  if (number && !/^[1-9]\d*$/.test(number)) refuse(`needs a whole number, not "${number}": BUILD_NUMBER`);
  const missing = findMissingSetting(settings);
  if (missing) refuse(`has only some of the settings of a service, and lacks ${missing}`);
};
