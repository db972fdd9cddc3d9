/**
 * Used by `expo prebuild`: excludes the wallet's files from an iPhone's backups. The key that decrypts them never
 * leaves the phone, so a copy on a new phone would be unreadable and only mislead its user.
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
