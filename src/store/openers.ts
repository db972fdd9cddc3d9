/** Screens that an action may need to show. The app hands them in, since it stands above the store. */

/** How the PIN is asked, and what follows. */
export interface PinModalOptions {
  /** The user may leave without a PIN. */
  shouldGoBack?: boolean;
  /** The PIN is typed twice. */
  shouldDoubleCheck?: boolean;
  currentScreen?: string;
  /** Screens over which the PIN may be asked in landscape too. */
  screensRotation?: readonly string[];
  /** True lets the PIN through. */
  testInput?: (pin: string) => Promise<boolean>;
  onSuccess?: (pin: string) => void | Promise<void>;
  goBack?: () => void;
  /** The overlay went without an answer. */
  onCancel?: () => void;
  onShow?: () => void;
}

export interface ContactDraft {
  name: string;
  address: string;
  alias: string;
  family: number;
}

export interface ContactFormOptions extends Partial<ContactDraft> {
  family: number;
  type: 'ADD' | 'EDIT';
  onSubmit: (contact: ContactDraft) => void;
}

export interface Openers {
  pinModal(options: PinModalOptions): Promise<void>;
  openContactForm(options: ContactFormOptions): void;
  dismissAllModals(): Promise<void>;
  /** The way back to a wallet whose keys are gone: its words, under a new PIN. */
  restoreLostWallet(): Promise<void>;
}

const missing = () => {
  throw new Error('The app has not said how to show this screen');
};

export const openers: Openers = {
  pinModal: missing,
  openContactForm: missing,
  dismissAllModals: missing,
  restoreLostWallet: missing,
};

export const setOpeners = (given: Partial<Openers>) => void Object.assign(openers, given);
