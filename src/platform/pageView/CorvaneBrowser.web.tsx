/**
 * The page view when the wallet itself runs in a browser. Shows pages in an iframe whose origin differs from the
 * wallet's. Pages may run scripts, send forms and store data. They can't open windows or dialogs, nor navigate the
 * wallet's own window. Each URL that the wallet opens gets a new iframe, so that no script of an earlier page keeps
 * running.
 */
import { useEffect, useImperativeHandle, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { observedValue } from '../observedValue';
import { useConstant } from '../useConstant';
import { introduce } from './conversation';
import { createFrameView, type Phase } from './frameView';
import { LoadingSigns } from './LoadingSigns';
import type { CorvaneBrowserProps } from './types';
import { useKeyboard } from './useKeyboard';

const PROGRESS: Record<Phase, number> = { waiting: 0.2, loading: 0.6, done: 1, failed: 1 };

export function CorvaneBrowser({ ref, ...props }: CorvaneBrowserProps) {
  const { url, visit = 0, address, devMode = false, activityIndicatorColor, progressBarColor } = props;
  const latest = useConstant(() => observedValue(props));
  const { get: frame, set: setFrame } = useConstant(() => observedValue<HTMLIFrameElement | null>(null));
  const [page, setPage] = useState({ number: 0, url: '' });
  const [phase, setPhase] = useState<Phase>('done');
  const view = useConstant(() =>
    createFrameView({
      frame,
      show: (next) => setPage(({ number }) => ({ number: number + 1, url: next })),
      setPhase,
      emit: (name, nativeEvent) => latest.get()[name]?.({ nativeEvent } as never),
      introduce: () => introduce(latest.get()),
    }),
  );

  useEffect(() => latest.set(props));
  useEffect(view.listen, []);
  useEffect(() => view.open(url, visit), [url, visit]);
  useEffect(() => view.introduce(introduce({ address, devMode })), [address, devMode]);
  useImperativeHandle(ref, () => view.handle, []);
  useKeyboard(frame, () => view.stop('The page reached for the keyboard while the wallet was asking.'));

  return (
    <View style={styles.fill}>
      {page.url !== '' && (
        <iframe
          key={page.number}
          ref={setFrame}
          title="Web page"
          src={page.url}
          sandbox="allow-scripts allow-forms allow-same-origin"
          referrerPolicy="no-referrer"
          onLoad={view.onFrameLoad}
          style={{ ...frameStyle, visibility: phase === 'loading' || phase === 'done' ? 'visible' : 'hidden' }}
        />
      )}
      <LoadingSigns
        isWaiting={phase === 'waiting'}
        progress={PROGRESS[phase]}
        activityIndicatorColor={activityIndicatorColor}
        progressBarColor={progressBarColor}
      />
    </View>
  );
}

const frameStyle = { flex: 1, width: '100%', border: 0, background: '#fff' } as const;
const styles = StyleSheet.create({ fill: { flex: 1 } });
