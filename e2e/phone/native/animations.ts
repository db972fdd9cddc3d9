/**
 * Fake for React Native's native animations. An animation lasts as long as it would on a phone and then reports its
 * end, but doesn't move any view.
 */
import type { System } from '../device';
import type { Timers } from '../timers';
import { type FakeModule, listeners, noOps } from './twins';

interface Animation {
  frames?: number[];
  toValue?: number;
  /** -1 repeats the animation forever. */
  iterations?: number;
}

export function animationModules(os: System, setTimeout: Timers['setTimeout']): Record<string, FakeModule> {
  const running = new Map<number, (finished: boolean) => void>();
  const module = {
    ...noOps('createAnimatedNode', 'updateAnimatedNodeConfig', 'dropAnimatedNode', 'restoreDefaultValues'),
    ...noOps('connectAnimatedNodes', 'disconnectAnimatedNodes', 'connectAnimatedNodeToView'),
    ...noOps('disconnectAnimatedNodeFromView', 'startOperationBatch', 'finishOperationBatch'),
    ...noOps('setAnimatedNodeValue', 'setAnimatedNodeOffset', 'flattenAnimatedNodeOffset', 'extractAnimatedNodeOffset'),
    ...noOps('startListeningToAnimatedNodeValue', 'stopListeningToAnimatedNodeValue'),
    ...noOps('addAnimatedEventToView', 'removeAnimatedEventFromView'),
    ...listeners,
    getValue: (_node: number, done: (value: number) => void) => done(0),
    startAnimatingNode(id: number, _node: number, animation: Animation, done: (end: object) => void) {
      const { frames, toValue, iterations } = animation;
      if (iterations === -1) return;
      const finish = (finished: boolean) => {
        if (running.delete(id)) done({ finished, value: toValue ?? frames?.at(-1) ?? 0 });
      };
      running.set(id, finish);
      setTimeout(() => finish(true), frames ? (frames.length * 1000) / 60 : 200);
    },
    stopAnimation: (id: number) => running.get(id)?.(false),
  };
  return os === 'ios'
    ? { NativeAnimatedTurboModule: module }
    : // Android's method for running many operations at once is optional. Without it, React Native calls the methods above one by one.
      { NativeAnimatedModule: { ...module, queueAndExecuteBatchedOperations: undefined } };
}
