/**
 * Returns the id by which the back ends for push notifications and ratings know this device. The id is a hash, so that
 * these back ends don't learn the device's own id.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { deviceInfo } from '@/platform/device';

export const deviceId = async () => bytesToHex(sha256(utf8ToBytes((await deviceInfo()).uniqueId)));
