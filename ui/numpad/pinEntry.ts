/** The way of a PIN from the first digit to the caller: typed once or twice, tested, handed on once. */
import { observedValue } from '@/platform/observedValue';

const PIN_LENGTH = 6;
/** So that the last dot is seen, and a slip can be taken back. */
const CHECK_DELAY = 500;

interface Options {
  /** Without it nothing happens to a complete PIN. */
  testInput?: (pin: string) => boolean | Promise<boolean>;
  /** Hears of six digits at once: a test that takes long can be under way when it is asked for. */
  prepareTest?: (pin: string) => void;
  onSuccess?: (pin: string) => void;
  /** A new PIN is typed twice. */
  shouldDoubleCheck?: boolean;
  onRefused: () => void;
  /** Nobody can tell whether the PIN is right. */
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

  /** Whoever opened the screen sends money or shows keys on success: that happens once, and not after it was left. */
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
    /** The PIN that a finger or face brought back: it answers for the one that is known and never chooses a new one. */
    async take(pin: string) {
      if (!shouldDoubleCheck) await submit(pin);
    },
    press(key: string) {
      const { digits } = entry.get();
      if (digits.length < PIN_LENGTH) setDigits([...digits, Number(key)]);
    },
    delete: () => setDigits(entry.get().digits.slice(0, -1)),
    clear: () => setDigits([]),
    /** Back to the first of the two entries of a new PIN. */
    startOver() {
      firstPin = '';
      setDigits([]);
      change({ isDoubleChecking: false });
    },
    open() {
      isOpen = true;
    },
    /** The screen was left: nothing is taken any more, and a test that still runs changes nothing. */
    close() {
      isOpen = false;
      clearTimeout(timer);
    },
  };
}
