const refuse = (reason) => {
  throw new Error(`This build for phones ${reason}.`);
};
exports.refuse = refuse;

/** Default key. Unsafe for releases, because it is in the source code. */
const developmentKey = 'tavix-development-storage';

/** @param {NodeJS.ProcessEnv} settings */
exports.isForDevelopers = ({ EXPO_PUBLIC_ENV }) => !EXPO_PUBLIC_ENV || EXPO_PUBLIC_ENV === 'development';

/**
 * Throws if a release build lacks a setting that protects user data. Development builds have defaults.
 *
 * @param {NodeJS.ProcessEnv} settings
 */
exports.checkBuildSettings = (settings) => {
  if (exports.isForDevelopers(settings)) return;
  const { EXPO_PUBLIC_ENV: name, EXPO_PUBLIC_SERVICE: service, TAVIX_SECRET_STORAGE_KEY: key } = settings;
  if (name !== 'production' && name !== 'staging') refuse(`is for an unknown EXPO_PUBLIC_ENV: ${name}`);
  if (key?.length !== 25 || key === developmentKey) {
    refuse('needs a storage key of its own, of 25 characters: TAVIX_SECRET_STORAGE_KEY');
  }
  if (!service) refuse('needs the address of its service: EXPO_PUBLIC_SERVICE');
  const open = Object.keys(settings).find(
    (setting) => setting.startsWith('EXPO_PUBLIC_') && /^(http|ws):/i.test(settings[setting] ?? ''),
  );
  if (open) refuse(`takes only encrypted addresses: ${open}`);
};
