/*
 * Replaces `fetch` to record which requests are sent and in what order. The queue and the
 * confirmed registration belong to the module, so they carry over from the first test to the
 * second.
 */
import { expect, test, vi } from 'vitest';
import { subscribe, unsubscribe } from './pushRegistry';

test('a registration is only sent when the previous one has ended, even if that one has failed', async () => {
  const sent: string[] = [];
  let loseConnection = () => {};
  vi.stubGlobal('fetch', async (_url: string, { body }: { body: string }) => {
    sent.push(JSON.parse(body).notificationId);
    // Only the first request hangs until `loseConnection` is called; later ones are answered at
    // once.
    if (sent.length > 1) return new Response('{}');
    return new Promise((_, reject) => {
      loseConnection = () => reject(new Error('The connection was lost'));
    });
  });
  const register = (pushId: string) => subscribe(pushId, 'phone', 'T1', ['T1'], '1.0.0', 'android', '1');
  const failing = expect(register('')).rejects.toThrow('No connection');
  const withId = register('id');
  // The queue sends asynchronously, and `loseConnection` does nothing before `fetch` was called.
  // The list also shows that 'id' is still waiting.
  await vi.waitFor(() => expect(sent).toEqual(['']));
  loseConnection();
  await failing;
  await withId;
  expect(sent).toEqual(['', 'id']);
});

test('a registration is only repeated if the back end may have another one', async () => {
  let isLost = false;
  const sent: string[] = [];
  vi.stubGlobal('fetch', async (_url: string, { method, body }: { method: string; body?: string }) => {
    sent.push(body ? JSON.parse(body).addresses.join() : method);
    if (isLost) throw new Error('The reply was lost');
    return new Response('{}');
  });
  const register = (...addresses: string[]) => subscribe('id', 'phone', 'T1', addresses, '1.0.0', 'android', '1');
  await register('T1', 'T2');
  await register('T1', 'T2');
  // The repeated registration was skipped. `splice(0)` empties the list, so the next expectation
  // sees new requests only.
  expect(sent.splice(0)).toEqual(['T1,T2']);

  // The user hides an account and shows it again at once.
  await Promise.all([register('T1'), register('T1', 'T2')]);
  // Each registration is compared when its turn comes. Compared at the time of the call, 'T1,T2'
  // would still look confirmed and be dropped, leaving the back end with 'T1'.
  expect(sent.splice(0)).toEqual(['T1', 'T1,T2']);

  isLost = true;
  await expect(register('T1')).rejects.toThrow();
  isLost = false;
  await register('T1', 'T2');
  expect(sent.splice(0), 'the lost request may have arrived').toEqual(['T1', 'T1,T2']);

  await unsubscribe('phone');
  await register('T1', 'T2');
  // `unsubscribe` forgets the confirmed registration, so the same one is sent again.
  expect(sent).toEqual(['DELETE', 'T1,T2']);
});
