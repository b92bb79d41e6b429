/*
 * Shows the given HTML in a native web view. Scripts go in through the handle on the ref, while
 * messages come out as their text and the sender's address. Load errors, HTTP errors and a lost
 * render process all reach onFailure, told apart by the reason.
 */
import { useImperativeHandle, useRef } from 'react';
import { WebView } from 'react-native-webview';
import type { WebPageProps } from './WebPage.types';

export function WebPage(props: WebPageProps) {
  const { ref, html, baseUrl, label, mayNavigate, onMessage, onLoadStart, onLoad, onFailure } = props;
  const view = useRef<WebView>(null);
  // The handle is made once and looks up the view at each call, so run does nothing while no view
  // is mounted.
  useImperativeHandle(ref, () => ({ run: (script) => view.current?.injectJavaScript(script) }), []);

  return (
    <WebView
      ref={view}
      source={{ html, baseUrl }}
      accessibilityLabel={label}
      // An address outside this list would be opened in another app instead of being refused.
      originWhitelist={['*']}
      onShouldStartLoadWithRequest={({ url }) => mayNavigate(url)}
      onMessage={({ nativeEvent }) => onMessage(nativeEvent.data, nativeEvent.url)}
      onLoadStart={() => onLoadStart?.()}
      onLoad={() => onLoad?.()}
      onError={() => onFailure?.('load')}
      onHttpError={() => onFailure?.('http')}
      onRenderProcessGone={() => onFailure?.('crash')}
      domStorageEnabled={false}
      thirdPartyCookiesEnabled={false}
      setSupportMultipleWindows={false}
      mixedContentMode="never"
      scrollEnabled={false}
      overScrollMode="never"
      nestedScrollEnabled
      androidLayerType="hardware"
      style={{ backgroundColor: 'transparent' }}
    />
  );
}
