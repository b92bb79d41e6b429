import type { Ref } from 'react';

export interface WebPageHandle {
  /** Runs the script in the page. */
  run(script: string): void;
}

/**
 * A page, given as text, that fills its parent. It has no storage, no further windows and no way into the app
 * but `window.ReactNativeWebView.postMessage(text)`.
 */
export interface WebPageProps {
  ref?: Ref<WebPageHandle>;
  html: string;
  baseUrl: string;
  /** For screen readers. */
  label: string;
  /** Asked on a phone before the page is replaced by another. In a browser no other page is listened to. */
  mayNavigate(url: string): boolean;
  onMessage(text: string, senderUrl: string): void;
  onLoadStart?(): void;
  onLoad?(): void;
  onFailure?(reason: 'load' | 'http' | 'crash'): void;
}
