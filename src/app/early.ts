/**
 * What takes long at a start and needs nothing of the app: reading its records, and its fonts. A browser runs this from a
 * script of its own, while the much larger rest is still on its way (scripts/webFiles.cjs).
 */
import { DATABASE_FILES } from '@/config/databaseFiles';
import { readDatabaseFiles } from '@/platform/database';
import { fileDriver } from '@/platform/database/fileDriver';
import { loadTextFonts } from '@/platform/fonts';
import { observedValue } from '@/platform/observedValue';

/** Another tab of the browser keeps this one waiting. */
export const openElsewhere = observedValue(false);

export const recordsRead = readDatabaseFiles(DATABASE_FILES, fileDriver, () => openElsewhere.set(true));
export const fontsLoaded = loadTextFonts();

// Told by whoever waits for it, who may come later.
recordsRead.catch(() => {});
