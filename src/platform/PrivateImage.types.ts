import type { StyleProp } from 'react-native';
import type { ImageStyle } from 'expo-image';

/** A picture that its server gives only to those who may see it. Nothing of it is kept. */
export interface PrivateImageProps {
  uri: string;
  /** Sent with the request, such as the member's token: mind the address. */
  headers: Record<string, string>;
  /** "cover" fills the box and crops, "contain" shows all of the picture. */
  fit: 'cover' | 'contain';
  /** For screen readers, which pass over a picture without one. */
  label?: string;
  onFailure(): void;
  style?: StyleProp<ImageStyle>;
}
