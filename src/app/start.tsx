/**
 * Starts the app. Reads the databases and fonts while the framework is still being set up. If the wallet can't be
 * opened, shows the reason.
 */

import { registerRootComponent } from 'expo';
import { type ReactNode, useEffect, useSyncExternalStore } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { DATABASE_FILES } from '@/config/databaseFiles';
import { logError } from '@/config/logging';
import { WALLET_LOST } from '@/config/storageKeys';
import { readDatabaseFiles, UnreadableFile } from '@/platform/database';
import { fileDriver } from '@/platform/database/fileDriver';
import { loadTextFonts } from '@/platform/fonts';
import { setItem } from '@/platform/keyValueStore';
import { dragWithMouse } from '@/platform/mouse';
import { observedValue } from '@/platform/observedValue';
import { lockPortrait } from '@/platform/orientation';
import { restartApp } from '@/platform/restart';
import { hideSplash, keepSplash } from '@/platform/splash';
import { isLoss, readKeyStore } from '@/wallet/keyStoreFile';
import { openApp } from './App';

const firstView = observedValue<ReactNode>(null);

async function load(): Promise<ReactNode> {
  const showOpenElsewhere = () =>
    firstView.set(<Notice message="The wallet is open in another tab. Close it to go on here." />);
  const fonts = loadTextFonts();
  // The database files are read before `openApp` runs, because `openApp` imports modules that use the databases as soon
  // as they are imported.
  const opening = readDatabaseFiles(DATABASE_FILES, fileDriver, showOpenElsewhere).then(() => openApp());
  const [app] = await Promise.all([opening, fonts]);
  return app;
}

export function start() {
  const report = (error: unknown) => logError('navigation_error', error);
  keepSplash().catch(report);
  lockPortrait().catch(report);
  dragWithMouse();
  void load()
    .catch(async (error: Error) => {
      logError('navigation_error', error);
      const recovery = error instanceof UnreadableFile && error.isDamaged ? await findRecovery(error.path) : undefined;
      return <Notice message={error.message} onRetry={restartApp} recovery={recovery} />;
    })
    .then(firstView.set);
  registerRootComponent(Start);
}

interface Recovery {
  explanation: string;
  button: string;
  go: () => void;
}

/**
 * Returns what the user can do about a damaged database file. If the key store can still be read, the app can start
 * without the damaged file, and restores the accounts from the key store. If the keys are lost as well, the user has to
 * enter the recovery words. Resolves with undefined if the key store can't be read at the moment.
 */
async function findRecovery(path: string): Promise<Recovery | undefined> {
  try {
    if (await readKeyStore()) {
      return {
        explanation:
          'Your keys are safe: they are not in this file. Without it the wallet opens with its accounts, but your own names and settings in it are gone.',
        button: 'Open without this file',
        go: () => openWithoutFile(path),
      };
    }
  } catch (error) {
    if (!isLoss(error)) return undefined;
  }
  return {
    explanation:
      'If you had a wallet here, its keys are gone, too. Your coins are safe: restore your wallet with your 12 words. Imported accounts need their own private keys.',
    button: 'Restore with your 12 words',
    async go() {
      await setItem(WALLET_LOST, 'true').catch((error) => logError('navigation_error', error));
      await openWithoutFile(path);
    },
  };
}

async function openWithoutFile(path: string) {
  try {
    await fileDriver.discard(path);
  } catch (error) {
    logError('navigation_error', error);
    const message = 'The file could not be removed. Free up some space, then try again.';
    firstView.set(<Notice message={message} onRetry={restartApp} />);
    return;
  }
  await restartApp();
}

function Start() {
  const content = useSyncExternalStore(firstView.subscribe, firstView.get);
  useEffect(() => {
    if (content) hideSplash();
  }, [content]);
  return content;
}

/**
 * Shows a message in the device's own font and in English, because the app's fonts and translations may not be loaded.
 */
const Notice = ({ message, onRetry, recovery }: { message: string; onRetry?: () => void; recovery?: Recovery }) => (
  <View style={styles.screen}>
    <Text style={styles.text}>{message}</Text>
    {onRetry && <NoticeButton text="Try again" onPress={onRetry} />}
    {recovery && (
      <>
        <Text style={styles.text}>{recovery.explanation}</Text>
        <NoticeButton text={recovery.button} onPress={recovery.go} />
      </>
    )}
  </View>
);

const NoticeButton = ({ text, onPress }: { text: string; onPress: () => void }) => (
  <Pressable role="button" onPress={onPress} style={styles.button}>
    <Text style={styles.text}>{text}</Text>
  </Pressable>
);

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 24, padding: 32, backgroundColor: '#0B0B1E' },
  text: { color: '#fff', fontSize: 16, lineHeight: 24, textAlign: 'center' },
  button: { borderRadius: 24, paddingVertical: 12, paddingHorizontal: 32, backgroundColor: '#443083' },
});
