/** Returns the id of this device for the wallet's back ends: a hash of the device's own id, which stays secret. */
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { deviceInfo } from '@/platform/device';

export const deviceId = async () => bytesToHex(sha256(utf8ToBytes((await deviceInfo()).uniqueId)));
