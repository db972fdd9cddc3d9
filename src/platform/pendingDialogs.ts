/** Dialogs that wait for `ui/` to draw them, one at a time, in the order in which they were asked for. */
import { observedValue } from './observedValue';

export interface DialogButton {
  text: string;
  style?: 'default' | 'cancel' | 'destructive';
  onPress?: () => void;
}

export interface AlertOptions {
  title: string;
  message?: string;
  /** One "OK" when not given. */
  buttons?: DialogButton[];
  /** May be left without pressing a button. */
  cancelable?: boolean;
}

export interface ActionSheetOptions {
  title?: string;
  options: string[];
  destructiveIndex?: number;
  /** The option that holds now. */
  selectedIndex?: number;
  /** Also the answer when the sheet is left without a choice. */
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

/** The user pressed the button or option at `index`. The second of two quick taps finds the dialog gone. */
export function answerDialog(dialog: PendingDialog, index: number) {
  if (!waiting.get().includes(dialog)) return;
  waiting.set(waiting.get().filter((other) => other !== dialog));
  if (dialog.kind === 'alert') dialog.buttons[index]?.onPress?.();
  else dialog.onAnswer(index);
}

/** The user pressed beside the dialog, the back key or Escape: that cancels where something can be cancelled. */
export function dismissDialog(dialog: PendingDialog) {
  const cancel =
    dialog.kind === 'actionSheet' ? dialog.cancelIndex : dialog.buttons.findIndex(({ style }) => style === 'cancel');
  if (cancel >= 0 || (dialog.kind === 'alert' && dialog.cancelable)) answerDialog(dialog, cancel);
}
