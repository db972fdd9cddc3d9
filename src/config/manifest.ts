/** The app's name, which prefixes every screen's id, and its version. */
import app from '../../app.json';

export const appManifest = { name: app.expo.name, version: app.expo.version };
