/**
 * Runs once before all test files: builds the scripts and native projects for phones, with the settings of a fresh
 * clone.
 */
import { buildNativeProjects, buildPhoneBundles } from '../../scripts/build.mjs';
import { writeSettings } from '../../scripts/settings.mjs';

export default async function prepare() {
  writeSettings();
  await Promise.all([buildPhoneBundles(), buildNativeProjects()]);
}
