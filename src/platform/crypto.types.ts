export interface Crypto {
  /** A random version-4 UUID. */
  randomUuid(): string;
  /** The SHA-256 digest of the text's UTF-8 bytes, as lower-case hexadecimal digits. */
  sha256(text: string): Promise<string>;
}
