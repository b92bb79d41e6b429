import { useEffect, useState, useSyncExternalStore } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { API_BASE } from '@/lib/api/apiAccess';
import { getAuthHeadersForUser } from '@/lib/session/authHeaders';
import type { AuthHeaders } from '@/lib/session/authSession';
import { appState } from '@/platform/appState';
import { PrivateImage } from '@/platform/PrivateImage';
import { AppText } from '@/ui/AppText';
import { radius, space, surfaces } from '@/ui/theme';

interface PrivatePhotoProps {
  /** Who looks at it; nobody else's token is sent. */
  owner: string;
  /** At the service, from "/coaching/" on. */
  path: string;
  /** For screen readers. Leave it out inside a button that has a label. */
  label?: string;
  fit?: 'cover' | 'contain';
  /** Stands in its place when it can't be shown. */
  unavailable?: string;
  /** The size of its box, which is there before the photo is. */
  style?: StyleProp<ViewStyle>;
}

/** A body photo. It is fetched anew each time, and gone while the app is out of sight. */
export function PrivatePhoto({ owner, path, style, ...photo }: PrivatePhotoProps) {
  const isActive = useSyncExternalStore(appState.subscribe, appState.isActive);
  return (
    <View style={[styles.box, style]}>
      {isActive && <Photo key={`${owner} ${path}`} owner={owner} path={path} {...photo} />}
    </View>
  );
}

function Photo({
  owner,
  path,
  label,
  fit = 'contain',
  unavailable = 'Фото недоступно',
}: Omit<PrivatePhotoProps, 'style'>) {
  const [headers, setHeaders] = useState<AuthHeaders | null>(null);
  // The token goes to the service alone: "@host/…" after its address would lead elsewhere.
  const [hasFailed, setFailed] = useState(!path.startsWith('/coaching/'));

  useEffect(() => {
    if (hasFailed) return;
    let isWanted = true;
    getAuthHeadersForUser(owner).then(
      (found) => isWanted && setHeaders(found),
      () => isWanted && setFailed(true),
    );
    return () => void (isWanted = false);
  }, [owner, hasFailed]);

  if (hasFailed) {
    return (
      <AppText variant="small" tone="muted" centered style={styles.words}>
        {unavailable}
      </AppText>
    );
  }
  return (
    headers && (
      <PrivateImage
        uri={`${API_BASE}${path}`}
        headers={headers}
        fit={fit}
        label={label}
        onFailure={() => setFailed(true)}
        style={StyleSheet.absoluteFill}
      />
    )
  );
}

const styles = StyleSheet.create({
  box: {
    justifyContent: 'center',
    overflow: 'hidden',
    borderRadius: radius.control,
    backgroundColor: surfaces.control,
  },
  words: { padding: space.sm },
});
