/**
 * Changes the generated app delegate as text: a Swift function is appended after the class, and a
 * call to it goes in just before the launch method returns.
 */
const { withAppDelegate } = require('expo/config-plugins');

const launch = 'return super.application(application, didFinishLaunchingWithOptions: launchOptions)';

const exclusion = `
/// A folder keeps this setting for everything in it.
private func excludeFilesFromBackup() {
  let folders: [FileManager.SearchPathDirectory] = [.documentDirectory, .applicationSupportDirectory]
  for folder in folders {
    var values = URLResourceValues()
    values.isExcludedFromBackup = true
    var url = try? FileManager.default.url(for: folder, in: .userDomainMask, appropriateFor: nil, create: true)
    try? url?.setResourceValues(values)
  }
}
`;

/**
 * Keeps documents and the session out of backups on iOS. On Android, `allowBackup` does that.
 *
 * @type {import('expo/config-plugins').ConfigPlugin}
 */
exports.withoutBackup = (config) =>
  withAppDelegate(config, ({ modResults, ...project }) => {
    // The replacement below keeps this statement, so a file changed by an earlier run passes too.
    if (!modResults.contents.includes(launch)) throw new Error(`The generated app delegate has no "${launch}"`);
    // The call and the function are added together, so finding the function means that both are
    // there.
    if (!modResults.contents.includes(exclusion)) {
      modResults.contents = modResults.contents.replace(launch, `excludeFilesFromBackup()\n    ${launch}`) + exclusion;
    }
    return { ...project, modResults };
  });
