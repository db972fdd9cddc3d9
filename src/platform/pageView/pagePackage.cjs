/**
 * Plugin for `expo prebuild`. Adds PagePackage.java to the Android project, which replaces the library's web view with
 * the wallet's own.
 */
const { copyFileSync } = require('node:fs');
const { join } = require('node:path');
const { withDangerousMod, withMainApplication } = require('expo/config-plugins');

const START = 'PackageList(this).packages.apply {\n';
const FILE = 'PagePackage.java';

const register = (config) =>
  withMainApplication(config, (application) => {
    const { contents } = application.modResults;
    // On a repeated run, the contents already mention the class, so it isn't added twice.
    if (contents.includes('PagePackage')) return application;
    // `replace` returns the text unchanged if it finds no match, so without this check the package
    // would silently stay unregistered.
    if (!contents.includes(START)) throw new Error('MainApplication has changed: pages would film without asking');
    application.modResults.contents = contents.replace(START, `${START}          add(PagePackage())\n`);
    return application;
  });

const copy = (config) =>
  withDangerousMod(config, [
    'android',
    (project) => {
      const { platformProjectRoot } = project.modRequest;
      // The folder follows the package name: `com.example.app` gives
      // `app/src/main/java/com/example/app`.
      const folder = join('app/src/main/java', ...project.android.package.split('.'));
      copyFileSync(join(__dirname, FILE), join(platformProjectRoot, folder, FILE));
      return project;
    },
  ]);

module.exports = (config) => copy(register(config));
