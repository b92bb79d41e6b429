import { Image } from 'expo-image';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { appState } from '@/platform/appState';
import { Icon } from '@/ui/Icon';
import { radius, surfaces } from '@/ui/theme';
import { useLatest } from '@/ui/useLatest';

interface SupplyPictureProps {
  uri: string | null;
  /** Stands in for a picture that is missing or can't be loaded. */
  builtIn?: number;
  /** Told when the picture at `uri` can't be loaded, and when it is tried again. */
  onMissing?: (isMissing: boolean) => void;
}

/** Fills the box it is in, so that nothing moves when the picture comes, or doesn't. Silent for a screen reader. */
export function SupplyPicture({ uri, builtIn, onMissing }: SupplyPictureProps) {
  const [missingUri, setMissingUri] = useState<string | null>(null);

  function markMissing(missing: string | null) {
    setMissingUri(missing);
    onMissing?.(missing !== null);
  }

  const tryAgain = useLatest(() => markMissing(null));
  useEffect(() => (missingUri ? appState.onConnectionBack(tryAgain) : undefined), [missingUri, tryAgain]);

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
      onError={() => markMissing(uri)}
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
