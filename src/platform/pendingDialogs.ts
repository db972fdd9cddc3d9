/** The queue of dialogs that `ui/` draws, one at a time and in the order of the calls. */
import { observedValue } from './observedValue';

export interface DialogButton {
  text: string;
  style?: 'default' | 'cancel' | 'destructive';
  onPress?: () => void;
}

export interface AlertOptions {
  title: string;
  message?: string;
  /** Defaults to a single "OK". */
  buttons?: DialogButton[];
  /** Whether the user may close the alert without pressing a button. */
  cancelable?: boolean;
}

export interface ActionSheetOptions {
  title?: string;
  options: string[];
  destructiveIndex?: number;
  /** The option that is currently selected. */
  selectedIndex?: number;
  /** Index of the option that counts as chosen if the sheet is closed without a choice. */
  cancelIndex: number;
}

export type PendingDialog =
  | (AlertOptions & { kind: 'alert'; buttons: DialogButton[] })
  | (ActionSheetOptions & { kind: 'actionSheet'; onAnswer: (index: number) => void });

const waiting = observedValue<readonly PendingDialog[]>([]);

export const subscribeDialogs = waiting.subscribe;
export const currentDialog = (): PendingDialog | null => waiting.get()[0] ?? null;

export const addDialog = (dialog: PendingDialog) => waiting.set([...waiting.get(), dialog]);

/** Resolves with the index of the chosen option. */
export const showActionSheet = (options: ActionSheetOptions): Promise<number> =>
  new Promise((onAnswer) => addDialog({ ...options, kind: 'actionSheet', onAnswer }));

/**
 * Called when the user presses the button or option at `index`. Ignores the second tap of a double tap, because the
 * dialog is no longer in the queue.
 */
export function answerDialog(dialog: PendingDialog, index: number) {
  if (!waiting.get().includes(dialog)) return;
  waiting.set(waiting.get().filter((other) => other !== dialog));
  if (dialog.kind === 'alert') dialog.buttons[index]?.onPress?.();
  else dialog.onAnswer(index);
}

/**
 * Called when the user presses beside the dialog, the back key or Escape. Chooses "cancel" if the dialog has it. An
 * alert without it closes only if it is `cancelable`.
 */
export function dismissDialog(dialog: PendingDialog) {
  const cancel =
    dialog.kind === 'actionSheet' ? dialog.cancelIndex : dialog.buttons.findIndex(({ style }) => style === 'cancel');
  if (cancel >= 0 || (dialog.kind === 'alert' && dialog.cancelable)) answerDialog(dialog, cancel);
}
