/*
 * Replaces `walletSdk.broadcast` by a fixed answer, so that the result doesn't depend on a
 * network, and checks that `handOver` rejects and which dialog is open afterwards.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { answerDialog, currentDialog, type PendingDialog } from '@/platform/dialogs';
import { walletSdk } from '@/wallet/sdk';
import { handOver } from './pending';

afterEach(() => void vi.restoreAllMocks());

test.each([
  ['who may have paid already is told so', { outcome: 'unknown', id: 'x' }, 'It may have been sent'],
  ['who was refused is not', { outcome: 'refused', txID: '', txid: '', reason: new Error('no') }, undefined],
] as const)('%s', async (_, answer, title) => {
  vi.spyOn(walletSdk, 'broadcast').mockResolvedValue(answer);
  await expect(handOver({ coin: 1 } as Parameters<typeof handOver>[0])).rejects.toThrow();
  const dialog = currentDialog();
  // Without an open dialog the title is undefined, which is what the refused case expects.
  expect(dialog?.title).toBe(title);
  if (dialog) answerDialog(dialog as PendingDialog, 0);
});
