/** An operation from its last look to its outcome. The screen draws where it stands, and passes on presses. */
import { askPin } from '@/navigation/pin';
import { observedValue } from '@/platform/observedValue';

/** What has left stays "sending" until the screen goes by itself. */
type Stage = 'ready' | 'sending' | 'failed';

/** `run` signs and hands over. It doesn't fail, but tells of a failure. */
export function createOperation<Order, Outcome extends { totalFailed: number }>(
  run: (pin: string, order: Order) => Promise<Outcome>,
  onOutcome: (outcome: Outcome, order: Order) => void,
) {
  const stage = observedValue<Stage>('ready');
  return {
    get: stage.get,
    subscribe: stage.subscribe,

    /** The PIN signs what is shown now, once, and never again: who wants to try again begins anew. */
    confirm: (order: Order) =>
      askPin(async (pin) => {
        if (stage.get() !== 'ready') return;
        stage.set('sending');
        const outcome = await run(pin, order);
        if (outcome.totalFailed > 0) stage.set('failed');
        onOutcome(outcome, order);
      }),
  };
}
