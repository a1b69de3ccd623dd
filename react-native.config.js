const { GOOGLE_SERVICES_JSON, GOOGLE_SERVICES_PLIST } = process.env;

const unlinked = { platforms: { android: null, ios: null } };

module.exports = {
  // The remote configuration brings the analytics along: they stay out of builds that name no project for them.
  dependencies: GOOGLE_SERVICES_JSON && GOOGLE_SERVICES_PLIST ? {} : { '@react-native-firebase/analytics': unlinked },
};
