/**
 * The very first view. The wallet's files are read before any of its code runs that keeps something in them; when they
 * can't be read, it says why instead of starting.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { DATABASE_FILES } from '@/config/databaseFiles';
import { readDatabaseFiles } from '@/platform/database';
import { fileDriver } from '@/platform/database/fileDriver';
import { restartApp } from '@/platform/restart';

async function load() {
  await readDatabaseFiles(DATABASE_FILES, fileDriver);
  const { App } = await import('./App');
  return <App />;
}

export function Start() {
  const [content, setContent] = useState<ReactNode>(null);
  useEffect(() => {
    load().then(setContent, ({ message }: Error) => setContent(<Failure message={message} />));
  }, []);
  return content;
}

/** In the device's own font, in English: neither fonts nor translations are there yet. */
const Failure = ({ message }: { message: string }) => (
  <View style={styles.screen}>
    <Text style={styles.text}>{message}</Text>
    <Pressable role="button" onPress={restartApp} style={styles.button}>
      <Text style={styles.text}>Try again</Text>
    </Pressable>
  </View>
);

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 24, padding: 32, backgroundColor: '#0B0B1E' },
  text: { color: '#fff', fontSize: 16, lineHeight: 24, textAlign: 'center' },
  button: { borderRadius: 24, paddingVertical: 12, paddingHorizontal: 32, backgroundColor: '#443083' },
});
