/** Fake for blobs: bytes that the native side stores for the app. The app only has their ids. */
import { type FakeModule, noOps } from './twins';

interface Blob {
  blobId: string;
  offset: number;
  size: number;
}
type Part = { type: 'string'; data: string } | { type: 'blob'; data: Blob };

export function blobModules(): Record<string, FakeModule> {
  const blobs = new Map<string, Buffer>();
  // The range is a view of the stored bytes, not a copy: offset 2 and size 3 give bytes 2 to 4.
  // The id must still be stored, otherwise this throws.
  const bytesOf = ({ blobId, offset, size }: Blob) => (blobs.get(blobId) as Buffer).subarray(offset, offset + size);
  const toBytes = ({ type, data }: Part) => (type === 'string' ? Buffer.from(data) : bytesOf(data));
  return {
    BlobModule: {
      getConstants: () => ({ BLOB_URI_SCHEME: 'content', BLOB_URI_HOST: 'blobs' }),
      // Joining copies the bytes, so the new blob stays intact when the blobs it was made from are
      // released.
      createFromParts: (parts: Part[], id: string) => void blobs.set(id, Buffer.concat(parts.map(toBytes))),
      release: (id: string) => void blobs.delete(id),
      ...noOps('addNetworkingHandler'),
    },
    FileReaderModule: {
      readAsText: async (blob: Blob) => bytesOf(blob).toString(),
      readAsDataURL: async (blob: Blob) => `data:application/octet-stream;base64,${bytesOf(blob).toString('base64')}`,
    },
  };
}
