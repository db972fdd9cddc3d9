/**
 * State of a PIN screen: collects the digits, tests the complete PIN and passes a correct one to the caller. A new PIN
 * has to be typed twice.
 */
import { observedValue } from '@/platform/observedValue';

const PIN_LENGTH = 6;
/**
 * Milliseconds between the last digit and the test of the PIN, so that the user sees the last dot filled and can still
 * correct a typo.
 */
const CHECK_DELAY = 500;

interface Options {
  /** Tests a complete PIN. Without this function, nothing happens once the PIN is complete. */
  testInput?: (pin: string) => boolean | Promise<boolean>;
  /** Called as soon as six digits are typed, before `CHECK_DELAY` has passed, so that a slow test can start early. */
  prepareTest?: (pin: string) => void;
  onSuccess?: (pin: string) => void;
  /** Set to choose a new PIN, which has to be typed twice. */
  shouldDoubleCheck?: boolean;
  onRefused: () => void;
  /** Called if `testInput` throws: whether the PIN is correct is unknown. */
  onFailed: (error: unknown) => void;
}

interface Entry {
  digits: readonly number[];
  isDoubleChecking: boolean;
  isTesting: boolean;
}

const EMPTY: Entry = { digits: [], isDoubleChecking: false, isTesting: false };

export function createPinEntry({ testInput, prepareTest, onSuccess, shouldDoubleCheck, onRefused, onFailed }: Options) {
  const entry = observedValue(EMPTY);
  const change = (changes: Partial<Entry>) => entry.set({ ...entry.get(), ...changes });
  let firstPin = '';
  let isOpen = false;
  let timer: ReturnType<typeof setTimeout>;

  /**
   * Tests a PIN and calls `onSuccess` if it is correct. The caller then sends money or shows keys, so `onSuccess` is
   * called only once, and never after the screen was closed.
   */
  async function submit(pin: string) {
    if (!testInput || !isOpen || entry.get().isTesting) return;
    clearTimeout(timer);
    change({ isTesting: true });
    let isRight: boolean;
    try {
      isRight = await testInput(pin);
    } catch (error) {
      if (isOpen) onFailed(error);
      return;
    } finally {
      change({ isTesting: false, digits: [] });
    }
    if (!isOpen) return;
    if (!isRight) return onRefused();
    isOpen = false;
    onSuccess?.(pin);
  }

  function check() {
    const pin = entry.get().digits.join('');
    if (!shouldDoubleCheck || pin === firstPin) return submit(pin);
    change({ digits: [], isDoubleChecking: true });
    if (firstPin) onRefused();
    else firstPin = pin;
  }

  function setDigits(digits: readonly number[]) {
    if (!isOpen || entry.get().isTesting) return;
    clearTimeout(timer);
    change({ digits });
    if (digits.length < PIN_LENGTH) return;
    timer = setTimeout(check, CHECK_DELAY);
    if (!shouldDoubleCheck) prepareTest?.(digits.join(''));
  }

  return {
    get: entry.get,
    subscribe: entry.subscribe,
    /**
     * Submits the PIN that biometric unlock returned. Ignored while a new PIN is being chosen, because biometric unlock
     * returns the existing one.
     */
    async submitBiometricPin(pin: string) {
      if (!shouldDoubleCheck) await submit(pin);
    },
    press(key: string) {
      const { digits } = entry.get();
      if (digits.length < PIN_LENGTH) setDigits([...digits, Number(key)]);
    },
    delete: () => setDigits(entry.get().digits.slice(0, -1)),
    clear: () => setDigits([]),
    /** Goes back to the first of the two entries of a new PIN. */
    startOver() {
      firstPin = '';
      setDigits([]);
      change({ isDoubleChecking: false });
    },
    open() {
      isOpen = true;
    },
    /** Call this when the screen closes. Further digits are ignored, and the result of a running test is dropped. */
    close() {
      isOpen = false;
      clearTimeout(timer);
    },
  };
}
