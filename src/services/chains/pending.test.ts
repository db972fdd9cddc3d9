import { afterEach, expect, test, vi } from 'vitest';
import { answerDialog, currentDialog, type PendingDialog } from '@/platform/dialogs';
import { walletSdk } from '@/wallet/sdk';
import { handOver } from './pending';

afterEach(() => void vi.restoreAllMocks());

test.each([
  ['who may have paid already is told so', 'NoAnswer', 'It may have been sent'],
  ['who was refused is not', 'HttpError', undefined],
])('%s', async (_, name, title) => {
  const failure = Object.assign(new Error('Not sent'), { name });
  vi.spyOn(walletSdk, 'broadcast').mockRejectedValue(failure);
  await expect(handOver({ coin: 1 } as Parameters<typeof handOver>[0])).rejects.toBe(failure);
  const dialog = currentDialog();
  expect(dialog?.title).toBe(title);
  if (dialog) answerDialog(dialog as PendingDialog, 0);
});
