/** Animations on the native side take their time and end. What they move stays where it is. */
import type { System } from '../device';
import type { Timers } from '../timers';
import { idle, listeners, type Played } from './twins';

interface Animation {
  frames?: number[];
  toValue?: number;
  /** -1 stands for ever. */
  iterations?: number;
}

export function animationModules(os: System, setTimeout: Timers['setTimeout']): Record<string, Played> {
  const running = new Map<number, (finished: boolean) => void>();
  const module = {
    ...idle('createAnimatedNode', 'updateAnimatedNodeConfig', 'dropAnimatedNode', 'restoreDefaultValues'),
    ...idle('connectAnimatedNodes', 'disconnectAnimatedNodes', 'connectAnimatedNodeToView'),
    ...idle('disconnectAnimatedNodeFromView', 'startOperationBatch', 'finishOperationBatch'),
    ...idle('setAnimatedNodeValue', 'setAnimatedNodeOffset', 'flattenAnimatedNodeOffset', 'extractAnimatedNodeOffset'),
    ...idle('startListeningToAnimatedNodeValue', 'stopListeningToAnimatedNodeValue'),
    ...idle('addAnimatedEventToView', 'removeAnimatedEventFromView'),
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
    : // Its method for many operations at once is optional.
      { NativeAnimatedModule: { ...module, queueAndExecuteBatchedOperations: undefined } };
}
