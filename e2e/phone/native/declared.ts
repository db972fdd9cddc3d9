/**
 * Reads from the libraries' native sources which modules and functions a phone has. A call that a phone doesn't support
 * must fail in the tests, too.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { dependencies } from '../../../package.json';
import type { System } from '../device';

const packages = fileURLToPath(new URL('../../../node_modules/', import.meta.url));
const ownModules = '../src/platform/native';
const read = (path: string) => readFileSync(packages + path, 'utf8');

/** Returns the contents of all files below a folder whose path matches. */
function textsIn(folder: string, pattern: RegExp) {
  if (!existsSync(packages + folder)) return [];
  const paths = readdirSync(packages + folder, { recursive: true, encoding: 'utf8' });
  return paths.filter((path) => pattern.test(path)).map((path) => read(`${folder}/${path}`));
}

const all = (text: string, pattern: RegExp) => [...text.matchAll(pattern)].map(([, found = '']) => found);

interface ExpoModule {
  members: Set<string>;
  /** Names of the properties of the module's views. */
  props: string[];
  events: string[];
}

/**
 * Returns the methods of each native module of React Native. Reads them from the interfaces that React Native's code
 * generator uses.
 */
function readReactModules() {
  const modules = new Map<string, Set<string>>();
  const libraries = Object.keys(dependencies).filter((name) => JSON.parse(read(`${name}/package.json`)).codegenConfig);
  for (const text of libraries.flatMap((name) => textsIn(`${name}/src`, /(?<!\.d)\.(js|ts)$/))) {
    const [found, specification = ''] = /interface Spec extends TurboModule \{(?:\}|([\s\S]*?)\n\})/.exec(text) ?? [];
    if (!found) continue;
    const methods = all(specification, /^ {2}(?:\+|readonly )?(\w+)\??\s*[:(]/gm);
    for (const name of all(
      text,
      /TurboModuleRegistry\s*\.(?:get|getEnforcing)\s*(?:<\s*Spec\s*>)?\(\s*['"](\w+)['"]/g,
    )) {
      modules.set(name, new Set([...(modules.get(name) ?? []), ...methods]));
    }
  }
  return modules;
}

/**
 * Returns the functions, constants, classes and views of each Expo module. Reads them from the module's definition in
 * Kotlin or Swift.
 */
function readExpoModules(os: System) {
  const modules = new Map<string, ExpoModule>();
  const libraries = Object.keys(dependencies).filter((name) => name.startsWith('expo'));
  const pattern = os === 'android' ? /main\/.*\.kt$/ : /\.swift$/;
  const own = textsIn(ownModules, os === 'android' ? /\.kt$/ : /\.swift$/);
  for (const text of [...own, ...libraries.flatMap((name) => textsIn(`${name}/${os}`, pattern))]) {
    const [, name] = /\bName\("(\w+)"\)/.exec(text) ?? [];
    if (!name) continue;
    const [, constants = ''] = /\bConstants\s*[({]([\s\S]*?)\n {4}[)}]/.exec(text) ?? [];
    modules.set(name, {
      members: new Set([
        ...all(text, /\b(?:Static)?(?:Async)?(?:Function|Constant|Property|Class)(?:<[^>]*>)?\(\s*"(\w+)"/g),
        ...all(text, /\bClass\((\w+)(?:::class|\.self)/g),
        ...all(constants, /"(\w+)"\s*(?:to|:)/g),
      ]),
      props: all(text, /\bProp\(\s*"(\w+)"/g),
      events: all(text, /"(on[A-Z]\w+)"/g),
    });
  }
  return modules;
}

/** Returns React Native's feature flags with the values that they have in a released app. */
function readFeatureFlags() {
  const text = read('react-native/ReactCommon/react/featureflags/ReactNativeFeatureFlagsDefaults.h');
  const flags = [...text.matchAll(/(\w+)\(\) override \{\s*return ([^;]+);/g)];
  return Object.fromEntries(flags.map(([, name, value = '']) => [name, () => JSON.parse(value)]));
}

export const reactModules = readReactModules();
export const expoModules = { android: readExpoModules('android'), ios: readExpoModules('ios') };
export const featureFlags = readFeatureFlags();
/** Methods of the native view manager, which draws the views. */
export const viewManagerMethods = new Set(
  all(read('react-native/ReactCommon/react/renderer/uimanager/UIManagerBinding.cpp'), /methodName == "(\w+)"/g),
);
