/**
 * Plugin for `expo prebuild`. Excludes the wallet's files from the backups of an iPhone. The key that decrypts these
 * files never leaves the phone. So restored files would be useless on a new phone, and users might wrongly rely on the
 * backup.
 */
const { withAppDelegate } = require('expo/config-plugins');

const START = '    let delegate = ReactNativeDelegate()\n';

const FUNCTION = `
/// Excludes the folder in which expo-sqlite stores the wallet's files from backups.
private func keepOutOfBackups() {
  do {
    let files = FileManager.default
    let documents = try files.url(for: .documentDirectory, in: .userDomainMask, appropriateFor: nil, create: true)
    var folder = documents.appendingPathComponent("SQLite", isDirectory: true)
    try files.createDirectory(at: folder, withIntermediateDirectories: true)
    var values = URLResourceValues()
    values.isExcludedFromBackup = true
    try folder.setResourceValues(values)
  } catch {
    NSLog("The wallet's files could not be kept out of backups: %@", error.localizedDescription)
  }
}
`;

module.exports = (config) =>
  withAppDelegate(config, (delegate) => {
    const { contents } = delegate.modResults;
    if (contents.includes('keepOutOfBackups')) return delegate;
    if (!contents.includes(START))
      throw new Error('The AppDelegate has changed: nothing would keep files out of backups');
    delegate.modResults.contents = contents.replace(START, `    keepOutOfBackups()\n${START}`) + FUNCTION;
    return delegate;
  });
