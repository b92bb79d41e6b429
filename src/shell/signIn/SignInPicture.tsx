import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon } from '@/ui/Icon';
import { BrandMark } from '../brand/BrandMark';
import { Emblem } from '../brand/Emblem';

const MAX_TILE = 104;
const MIN_TILE = 44;
/** The dial is twice as wide as its tile, and wants a little air. */
const TILE_SHARE_OF_ROOM = 0.42;

/** Takes the room that the form leaves, and gives it all up to the keyboard or to large text. */
export function SignInPicture({ letterSent }: { letterSent: boolean }) {
  const [room, setRoom] = useState(0);
  const size = Math.min(MAX_TILE, Math.round(room * TILE_SHARE_OF_ROOM));
  return (
    <View style={styles.room} onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.height)}>
      {size >= MIN_TILE && (
        <View style={styles.centre}>
          <Emblem size={size}>
            {letterSent ? (
              <Icon name="email-check-outline" size={size * 0.5} tone="accent" />
            ) : (
              <BrandMark size={size * 0.72} />
            )}
          </Emblem>
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  room: { flex: 1, zIndex: -1 },
  centre: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
});
