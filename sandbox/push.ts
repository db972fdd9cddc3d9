/**
 * The registry of devices for push notifications. The sandbox sends no notifications, so it accepts every device and
 * stores nothing.
 */
import { type Answer, type BackEnd, Reply } from './types.ts';

const accept: Answer = ({ headers }) =>
  headers['x-api-key'] ? { success: true } : new Reply(401, { error: 'The client key is missing' });

export const createPush = (): BackEnd => ({
  prefix: '/push',
  routes: { 'POST /v1/save-device': accept, 'DELETE /v1/delete-device/:id': accept },
});
