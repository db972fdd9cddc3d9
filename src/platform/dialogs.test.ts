/*
 * Plays one long scenario through the queue of dialogs, where each dialog becomes current only
 * after the one before it is closed.
 */
import { expect, test, vi } from 'vitest';
import { answerDialog, currentDialog, dismissDialog, type PendingDialog, showActionSheet, showAlert } from './dialogs';

const shown = () => currentDialog() as PendingDialog;

test('dialogs are shown one after another, and a double tap presses a button of the first one only', async () => {
  const onPress = vi.fn();
  const onOther = vi.fn();
  showAlert({ title: 'First', buttons: [{ text: 'Yes', onPress }] });
  showAlert({ title: 'Second', buttons: [{ text: 'Delete', onPress: onOther }] });
  const choice = showActionSheet({ options: ['Cancel', 'Name'], cancelIndex: 0 });

  const first = shown();
  answerDialog(first, 0);
  // Repeats the answer with a dialog that is already closed. It must not press Delete in the
  // second one, which is now current.
  answerDialog(first, 0);
  expect(onPress).toHaveBeenCalledOnce();
  expect(onOther).not.toHaveBeenCalled();

  const second = shown();
  // This alert has no cancel button, so dismissing it has no effect.
  dismissDialog(second);
  expect(shown(), 'the dialog stays until the user answers it').toBe(second);
  answerDialog(second, 0);

  // Dismissing the action sheet resolves its promise with `cancelIndex`.
  dismissDialog(shown());
  expect(await choice).toBe(0);
  const onCancel = vi.fn();
  // Cancel is second here, so it must be found by its style, not its position.
  showAlert({ title: 'Third', buttons: [{ text: 'Go on' }, { text: 'Cancel', style: 'cancel', onPress: onCancel }] });
  dismissDialog(shown());
  expect(onCancel).toHaveBeenCalledOnce();
  expect(currentDialog()).toBe(null);
});
