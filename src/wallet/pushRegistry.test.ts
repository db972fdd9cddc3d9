import { expect, test, vi } from 'vitest';
import { subscribe } from './pushRegistry';

test('a registration is only sent when the previous one has ended, even if that one has failed', async () => {
  const sent: string[] = [];
  let loseConnection = () => {};
  vi.stubGlobal('fetch', async (_url: string, { body }: { body: string }) => {
    sent.push(JSON.parse(body).notificationId);
    if (sent.length > 1) return new Response('{}');
    return new Promise((_, reject) => {
      loseConnection = () => reject(new Error('The connection was lost'));
    });
  });
  const register = (pushId: string) => subscribe(pushId, 'phone', 'T1', ['T1'], '1.0.0', 'android', '1');
  const failing = expect(register('')).rejects.toThrow('No connection');
  const withId = register('id');
  await vi.waitFor(() => expect(sent).toEqual(['']));
  loseConnection();
  await failing;
  await withId;
  expect(sent).toEqual(['', 'id']);
});
