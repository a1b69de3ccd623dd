const refuse = (reason) => {
  throw new Error(`A production build for phones ${reason}.`);
};

/**
 * What a developer's build may leave out would leave people's data open in theirs.
 *
 * @param {NodeJS.ProcessEnv} settings
 */
exports.checkProductionSettings = (settings) => {
  if (settings.EXPO_PUBLIC_ENV !== 'production') return;
  if (!settings.TAVIX_SECRET_STORAGE_KEY) refuse('needs a storage key of its own: TAVIX_SECRET_STORAGE_KEY');
  if (!settings.EXPO_PUBLIC_SERVICE) refuse('needs the address of its service: EXPO_PUBLIC_SERVICE');
  const open = Object.keys(settings).find(
    (name) => name.startsWith('EXPO_PUBLIC_') && /^(http|ws):/i.test(settings[name] ?? ''),
  );
  if (open) refuse(`takes only encrypted addresses: ${open}`);
};
