/** For `expo prebuild`: what the stores want of the native projects, and app.json has no word for. */
const { AndroidConfig, withAndroidManifest, withGradleProperties, withPodfile } = require('expo/config-plugins');

const OFF = { env: 'ONESIGNAL_DISABLE_LOCATION', gradle: 'onesignal.disableLocation' };

/** The push library brings code that reads the user's location, for which a store wants a reason. */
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

/** Each version has a higher one than those before: 4.1.9 is 40109. */
function withBuildNumber(config) {
  const [major, minor, patch] = config.version.split('.').map(Number);
  const number = (major * 100 + minor) * 100 + patch;
  return {
    ...config,
    ios: { ...config.ios, buildNumber: String(number) },
    android: { ...config.android, versionCode: number },
  };
}

/** Up to Android 10, another app could lay a screen of its own into the wallet's task, where it looks like the wallet's. */
const withTaskOfItsOwn = (config) =>
  withAndroidManifest(config, (manifest) => {
    AndroidConfig.Manifest.getMainActivityOrThrow(manifest.modResults).$['android:taskAffinity'] = '';
    return manifest;
  });

module.exports = (config) => withTaskOfItsOwn(withoutLocation(withBuildNumber(config)));
