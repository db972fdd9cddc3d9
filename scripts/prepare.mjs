/** Runs after `npm ci` and `npm install`. Writes the modules that the code imports but the repository doesn't contain. */
import { existsSync } from 'node:fs';
import { writeSettings } from './settings.mjs';

// Existing settings stay as they are, because `npm run dev` may be running with them.
if (!existsSync('src/config/settings.json')) writeSettings();
// esbuild is missing after `npm install --package-lock-only` in a fresh clone, for example.
if (existsSync('node_modules/esbuild')) (await import('./pageScript.cjs')).writePageScript();
