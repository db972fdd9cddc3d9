/** Used by `expo prebuild`: changes to the native projects that the app stores require and app.json can't express. */
const { AndroidConfig, withAndroidManifest, withGradleProperties, withPodfile } = require('expo/config-plugins');

const OFF = { env: 'ONESIGNAL_DISABLE_LOCATION', gradle: 'onesignal.disableLocation' };

/** Removes the push library's code that reads the user's location. With it, a store would ask for the reason. */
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

/** Derives a build number from the version, so that each version has a higher one: 4.1.9 becomes 40109. */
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
 * Gives the wallet an Android task of its own. On Android 10 and older, another app could otherwise insert a screen
 * that looks like the wallet's.
 */
const withTaskOfItsOwn = (config) =>
  withAndroidManifest(config, (manifest) => {
    AndroidConfig.Manifest.getMainActivityOrThrow(manifest.modResults).$['android:taskAffinity'] = '';
    return manifest;
  });

module.exports = (config) => withTaskOfItsOwn(withoutLocation(withBuildNumber(config)));
