/*
 * Lets the native image component send the headers itself, with caching switched off so that the
 * picture is not stored.
 */
import { Image } from 'expo-image';
import type { PrivateImageProps } from './PrivateImage.types';

export function PrivateImage({ uri, headers, fit, label, onFailure, style }: PrivateImageProps) {
  return (
    <Image
      source={{ uri, headers }}
      cachePolicy="none"
      contentFit={fit}
      accessible={Boolean(label)}
      aria-hidden={!label}
      accessibilityLabel={label}
      onError={onFailure}
      style={style}
    />
  );
}
