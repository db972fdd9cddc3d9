/** Once for all files: what phones get is built with the settings of a fresh clone. */
import { buildNativeProjects, buildPhoneBundles } from '../../scripts/build.mjs';
import { writeSettings } from '../../scripts/settings.mjs';

export default async function prepare() {
  writeSettings();
  await Promise.all([buildPhoneBundles(), buildNativeProjects()]);
}
