/**
 * The queue of dialogs that the components in `ui/` draw. They are shown one at a time, in the order in which they were
 * added.
 */
import { observedValue } from './observedValue';

export interface DialogButton {
  text: string;
  style?: 'default' | 'cancel' | 'destructive';
  onPress?: () => void;
}

export interface AlertOptions {
  title: string;
  message?: string;
  /** If missing, the alert has a single button "OK". */
  buttons?: DialogButton[];
  /** Whether the user may close the alert without pressing a button. */
  cancelable?: boolean;
}

export interface ActionSheetOptions {
  title?: string;
  options: string[];
  destructiveIndex?: number;
  /** Index of the option that is currently selected. */
  selectedIndex?: number;
  /** Index of the option that counts as chosen if the user closes the action sheet without choosing one. */
  cancelIndex: number;
}

export type PendingDialog =
  | (AlertOptions & { kind: 'alert'; buttons: DialogButton[] })
  | (ActionSheetOptions & { kind: 'actionSheet'; onAnswer: (index: number) => void });

const waiting = observedValue<readonly PendingDialog[]>([]);

export const subscribeDialogs = waiting.subscribe;
export const currentDialog = (): PendingDialog | null => waiting.get()[0] ?? null;

export const addDialog = (dialog: PendingDialog) => waiting.set([...waiting.get(), dialog]);

/** Shows an action sheet. Resolves with the index of the chosen option. */
export const showActionSheet = (options: ActionSheetOptions): Promise<number> =>
  new Promise((onAnswer) => addDialog({ ...options, kind: 'actionSheet', onAnswer }));

/**
 * Called when the user presses the button or option at `index`. Removes the dialog from the queue. The second tap of a
 * double tap is ignored, because the dialog is no longer in the queue then.
 */
export function answerDialog(dialog: PendingDialog, index: number) {
  if (!waiting.get().includes(dialog)) return;
  waiting.set(waiting.get().filter((other) => other !== dialog));
  if (dialog.kind === 'alert') dialog.buttons[index]?.onPress?.();
  else dialog.onAnswer(index);
}

/**
 * Called when the user presses Escape, the back key or outside the dialog. Chooses the "cancel" button or option if
 * there is one. An alert without one is closed only if it is `cancelable`.
 */
export function dismissDialog(dialog: PendingDialog) {
  const cancel =
    dialog.kind === 'actionSheet' ? dialog.cancelIndex : dialog.buttons.findIndex(({ style }) => style === 'cancel');
  if (cancel >= 0 || (dialog.kind === 'alert' && dialog.cancelable)) answerDialog(dialog, cancel);
}
