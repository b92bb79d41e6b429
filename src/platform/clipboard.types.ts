export interface Clipboard {
  /** Rejects when the text did not reach the clipboard. */
  write(text: string): Promise<void>;
}
