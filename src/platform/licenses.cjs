/**
 * Writes the licences of all packages and fonts in the app to a text file, because the app stores require this. A build
 * for browsers stores the file next to the HTML page. For phones, this is also a plugin for `expo prebuild`, which adds
 * the file to the native projects.
 */
const { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const { IOSConfig, withDangerousMod, withXcodeProject } = require('expo/config-plugins');

const FILE = 'licenses.txt';
const root = join(__dirname, '../..');
const readJson = (path) => JSON.parse(readFileSync(join(root, path), 'utf8'));

/** Matches the names of packages that are needed only to build the app and aren't part of it. */
const TOOL =
  /babel(?!\/runtime)|metro(?!-runtime)|jest|codegen|\bcli\b|gradle|prebuild|autolinking|config|devtools|debugger|typescript/;

/** Returns the packages that are part of the app: its dependencies, their dependencies, and so on. */
function findPackages() {
  const { packages } = readJson('node_modules/.package-lock.json');
  /**
   * Returns the folder of the package `name` that the package in `from` imports. Searches in the same order as Node:
   * first in the importing package's own `node_modules`, then in those of the folders above.
   */
  function locate(name, from) {
    const path = `${from}node_modules/${name}`;
    if (packages[path] || from === '') return path;
    return locate(name, from.slice(0, from.lastIndexOf('node_modules/')));
  }
  const found = new Map();
  function follow(names, from) {
    for (const name of Object.keys(names ?? {}).filter((one) => !TOOL.test(one))) {
      const path = locate(name, from);
      if (found.has(path) || !packages[path]) continue;
      found.set(path, { name, ...packages[path] });
      follow(packages[path].dependencies, `${path}/`);
    }
  }
  follow(readJson('package.json').dependencies, '');
  return found;
}

function readLicense(folder) {
  const names = existsSync(join(root, folder)) ? readdirSync(join(root, folder)) : [];
  const files = names.filter((name) => /^(licen[cs]e|copying|notice)/i.test(name));
  return files.map((name) => readFileSync(join(root, folder, name), 'utf8').trim()).join('\n\n');
}

function writeLicenses(folder) {
  const users = new Map([[readFileSync(join(root, 'src/assets/fonts/corvane-LICENSE.txt'), 'utf8').trim(), ['Icons']]]);
  for (const [path, { name, version, license }] of findPackages()) {
    const text = readLicense(path) || `Under the licence ${license}`;
    users.set(text, [...(users.get(text) ?? []), `${name} ${version}`]);
  }
  const entries = [...users].map(([text, names]) => `${names.join(', ')}\n\n${text}\n`);
  mkdirSync(folder, { recursive: true });
  writeFileSync(join(folder, FILE), entries.join(`\n${'-'.repeat(80)}\n\n`));
}

const intoAndroid = (config) =>
  withDangerousMod(config, [
    'android',
    (mod) => {
      writeLicenses(join(mod.modRequest.platformProjectRoot, 'app/src/main/assets'));
      return mod;
    },
  ]);

const intoIos = (config) =>
  withXcodeProject(config, (mod) => {
    const { platformProjectRoot, projectName } = mod.modRequest;
    writeLicenses(join(platformProjectRoot, projectName));
    const filepath = `${projectName}/${FILE}`;
    const project = mod.modResults;
    if (!project.hasFile(filepath)) {
      IOSConfig.XcodeUtils.addResourceFileToGroup({ filepath, groupName: projectName, project, isBuildFile: true });
    }
    return mod;
  });

module.exports = (config) => intoIos(intoAndroid(config));
module.exports.writeLicenses = writeLicenses;
