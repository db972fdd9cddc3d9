/** Plugin for `expo prebuild`. Makes changes to the native projects that can't be made in app.json. */
const { AndroidConfig, withAndroidManifest, withGradleProperties, withPodfile } = require('expo/config-plugins');

const OFF = { env: 'ONESIGNAL_DISABLE_LOCATION', gradle: 'onesignal.disableLocation' };

/**
 * Removes the code of the push notification library that reads the user's location. Otherwise the app stores would ask
 * why the wallet needs the location.
 */
function withoutLocation(config) {
  const ios = withPodfile(config, (podfile) => {
    podfile.modResults.contents = `ENV['${OFF.env}'] = 'true'\n${podfile.modResults.contents}`;
    return podfile;
  });
  return withGradleProperties(ios, (properties) => {
    properties.modResults.push({ type: 'property', key: OFF.gradle, value: 'true' });
    return properties;
  });
}

/**
 * Derives the build number from the version: 4.1.9 becomes 40109. The app stores require a higher build number for each
 * new version.
 */
function withBuildNumber(config) {
  const [major, minor, patch] = config.version.split('.').map(Number);
  const number = (major * 100 + minor) * 100 + patch;
  return {
    ...config,
    ios: { ...config.ios, buildNumber: String(number) },
    android: { ...config.android, versionCode: number },
  };
}

/**
 * Gives the wallet an Android task of its own. Otherwise, on Android 10 and older, a malicious app could show its own
 * screen in place of the wallet's and imitate it, for example to ask for the PIN.
 */
const withTaskOfItsOwn = (config) =>
  withAndroidManifest(config, (manifest) => {
    AndroidConfig.Manifest.getMainActivityOrThrow(manifest.modResults).$['android:taskAffinity'] = '';
    return manifest;
  });

module.exports = (config) => withTaskOfItsOwn(withoutLocation(withBuildNumber(config)));
