/** Lets the user confirm an operation with the PIN, and makes sure that it is sent only once. */
import { askPin } from '@/navigation/pin';
import { observedValue } from '@/platform/observedValue';

/**
 * Progress of an operation:
 * - "ready": the user hasn't confirmed the operation yet.
 * - "sending": the user has confirmed. Also applies after the operation was sent, until the screen closes, so that
 *   nobody can confirm twice.
 * - "failed": the operation has failed.
 */
type Stage = 'ready' | 'sending' | 'failed';

/**
 * Creates an operation that the user can confirm only once. `run` signs and broadcasts the operation, and must not
 * reject: a failure is part of the outcome. `onOutcome` is called when `run` has finished.
 */
export function createOperation<Order, Outcome extends { totalFailed: number }>(
  run: (pin: string, order: Order) => Promise<Outcome>,
  onOutcome: (outcome: Outcome, order: Order) => void,
) {
  const stage = observedValue<Stage>('ready');
  return {
    get: stage.get,
    subscribe: stage.subscribe,

    /**
     * Asks for the PIN, then signs `order`, which is what the screen shows. Works only once, even after a failure: to
     * try again, the user must start a new operation.
     */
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
