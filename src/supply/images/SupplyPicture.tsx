import { Image } from 'expo-image';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon } from '@/ui/Icon';
import { radius, surfaces } from '@/ui/theme';

interface SupplyPictureProps {
  uri: string | null;
  /** Stands in for a picture that is missing or can't be loaded. */
  builtIn?: number;
  /** Told when the picture at `uri` can't be loaded. */
  onMissing?: () => void;
}

/** Fills the box it is in, so that nothing moves when the picture comes, or doesn't. Silent for a screen reader. */
export function SupplyPicture({ uri, builtIn, onMissing }: SupplyPictureProps) {
  const [missingUri, setMissingUri] = useState<string | null>(null);
  const source = uri && uri !== missingUri ? uri : builtIn;
  if (!source) {
    return (
      <View style={[styles.picture, styles.placeholder]}>
        <Icon name="cube-outline" size={32} tone="muted" />
      </View>
    );
  }
  return (
    <Image
      aria-hidden
      source={source}
      contentFit="contain"
      cachePolicy="memory-disk"
      transition={100}
      recyclingKey={String(source)}
      onError={() => {
        setMissingUri(uri);
        onMissing?.();
      }}
      style={styles.picture}
    />
  );
}

const styles = StyleSheet.create({
  picture: { width: '100%', height: '100%' },
  placeholder: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.control,
    backgroundColor: surfaces.control,
  },
});
