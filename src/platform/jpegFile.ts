/**
 * A phone can make no Blob from bytes, and Expo's fetch refuses React Native's `{ uri }` form parts. What it
 * does send as a file is any object with a name, a type and `bytes`.
 */
export function jpegFile(content: ArrayBuffer, name: string): Blob {
  const file: Pick<File, 'name' | 'type' | 'bytes'> = {
    name,
    type: 'image/jpeg',
    bytes: async () => new Uint8Array(content),
  };
  return file as File;
}
