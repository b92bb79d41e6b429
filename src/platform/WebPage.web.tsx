import { useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import { crypto } from './crypto';
import type { WebPageProps } from './WebPage.types';

/**
 * Gives the page the bridge that it has on a phone. Messages carry a key, which a page that took its place in
 * the frame would not know. Scripts run as elements because a page's security policy may forbid `eval`.
 */
function withBridge(html: string, baseUrl: string, key: string) {
  const bridge = `<base href="${encodeURI(baseUrl)}"><script>
    window.ReactNativeWebView = { postMessage: (text) => parent.postMessage({ key: '${key}', text }, '*') };
    addEventListener('message', ({ source, data }) => {
      if (source !== parent) return;
      document.head.appendChild(Object.assign(document.createElement('script'), { text: data })).remove();
    });
  </script>`;
  return html.replace(/^\s*(<!doctype[^>]*>)?/i, (doctype) => doctype + bridge);
}

export function WebPage({ ref, html, baseUrl, label, onMessage, onLoadStart, onLoad }: WebPageProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const [key] = useState(crypto.randomUuid);
  useImperativeHandle(
    ref,
    () => ({ run: (script) => frame.current?.contentWindow?.postMessage(script, '*') }),
    [],
  );

  const receive = useEffectEvent(({ data }: MessageEvent<{ key?: unknown; text?: unknown } | null>) => {
    if (data?.key === key) onMessage(String(data.text), baseUrl);
  });
  useEffect(() => {
    const listener = (event: MessageEvent) => receive(event);
    window.addEventListener('message', listener);
    return () => window.removeEventListener('message', listener);
  }, []);

  const reportLoadStart = useEffectEvent(() => onLoadStart?.());
  useEffect(() => void reportLoadStart(), [html, baseUrl]);

  return (
    <iframe
      ref={frame}
      title={label}
      // An origin of its own keeps the page away from the storage that holds the token.
      sandbox="allow-scripts"
      srcDoc={withBridge(html, baseUrl, key)}
      onLoad={() => onLoad?.()}
      style={{ flex: 1, width: '100%', border: 0 }}
    />
  );
}
