/**
 * Returns the id of this device for push notifications and ratings. The id is a hash, so that their back ends don't get
 * the device's own id.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { deviceInfo } from '@/platform/device';

export const deviceId = async () => bytesToHex(sha256(utf8ToBytes((await deviceInfo()).uniqueId)));
