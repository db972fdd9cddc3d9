/** The app's version, and its name, which is the prefix of every screen's id. */
import app from '../../app.json';

export const appManifest = { name: app.expo.name, version: app.expo.version };
