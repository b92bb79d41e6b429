/*
 * Fetches the picture with its headers, wraps the bytes in an object URL and shows that. A new
 * address or new headers abort the request and release the URL.
 */
import { Image } from 'expo-image';
import { useEffect, useEffectEvent, useState } from 'react';
import { http } from './http';
import type { PrivateImageProps } from './PrivateImage.types';

/** A browser's picture can't send headers, so its bytes are fetched first. */
export function PrivateImage({ uri, headers, fit, label, onFailure, style }: PrivateImageProps) {
  const [localUri, setLocalUri] = useState('');
  // Calls the latest onFailure without making it a reason to fetch again.
  const reportFailure = useEffectEvent(onFailure);

  useEffect(() => {
    const request = new AbortController();
    let shown = '';
    async function load() {
      const response = await http.request(uri, { headers, cache: 'no-store', signal: request.signal });
      if (!response.ok) throw new Error(`HTTP ${response.status}`);
      const picture = await response.blob();
      // After an abort the cleanup has already run, so a URL created now would never be released.
      if (request.signal.aborted) return;
      shown = URL.createObjectURL(picture);
      setLocalUri(shown);
    }
    // An abort rejects as well, but it is no failure to report.
    load().catch(() => request.signal.aborted || reportFailure());
    return () => {
      request.abort();
      URL.revokeObjectURL(shown);
    };
  }, [uri, headers]);

  return (
    <Image
      source={localUri || null}
      contentFit={fit}
      aria-hidden={!label}
      accessibilityLabel={label}
      onError={onFailure}
      style={style}
    />
  );
}
