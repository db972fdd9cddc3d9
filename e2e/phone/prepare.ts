/** Once for all files: the phones' bundles are built with the settings of a fresh clone. */
import { buildPhoneBundles } from '../../scripts/build.mjs';
import { writeSettings } from '../../scripts/settings.mjs';

export default async function prepare() {
  writeSettings();
  await buildPhoneBundles();
}
