/*
 * Draws a square box with a star and, when there is an id, lays the private photo of that id over
 * it.
 */
import { StyleSheet, View } from 'react-native';
import { PrivatePhoto } from '@/coaching/kit/PrivatePhoto';
import { AppText } from '@/ui/AppText';
import { radius, surfaces } from '@/ui/theme';

interface DirectoryPhotoProps {
  /** Who looks at it. */
  owner: string;
  /**
   * Null or an empty id leaves the star alone, and no photo is mounted.
   */
  id: string | null;
  size?: number;
}

/** A published photo. A star stands for one that isn't there. */
export function DirectoryPhoto({ owner, id, size = 64 }: DirectoryPhotoProps) {
  // The star is drawn in either case and comes first, so the photo covers it. Encoding keeps the
  // id a single path segment: 'a/b' becomes 'a%2Fb'.
  return (
    <View style={[styles.box, { width: size, height: size }]}>
      <AppText aria-hidden tone="accentSoft" centered maxFontSizeMultiplier={1} style={styles.star}>
        ✦
      </AppText>
      {id && (
        <PrivatePhoto
          owner={owner}
          path={`/coaching/directory/media/${encodeURIComponent(id)}`}
          label="Опубликованная фотография"
          fit="cover"
          unavailable=""
          style={styles.photo}
        />
      )}
    </View>
  );
}

/**
 * The photo fills the box absolutely, so it takes no room in the layout and doesn't push the star
 * off centre. Its transparent background lets the star show until there is a picture to cover it.
 */
const styles = StyleSheet.create({
  box: {
    justifyContent: 'center',
    borderRadius: radius.control,
    backgroundColor: surfaces.control,
  },
  star: { fontSize: 24, lineHeight: 30 },
  photo: { ...StyleSheet.absoluteFill, backgroundColor: 'transparent' },
});
