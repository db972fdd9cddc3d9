/** How the back ends know this device: by a digest of its id, never by the id itself. */
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { deviceInfo } from '@/platform/device';

export const deviceId = async () => bytesToHex(sha256(utf8ToBytes((await deviceInfo()).uniqueId)));
