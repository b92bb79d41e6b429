/**
 * Wraps the bytes in a real File, which a browser can build.
 */
export function jpegFile(content: ArrayBuffer, name: string): Blob {
  return new File([content], name, { type: 'image/jpeg' });
}
