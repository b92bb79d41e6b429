import { StyleSheet, View } from 'react-native';
import { AppText } from './AppText';
import { Icon } from './Icon';
import { space } from './theme';

/** The chevron, with or without a word, that ends whatever leads to another screen. */
export function Onward({ word }: { word?: string }) {
  return (
    <View style={styles.onward}>
      {!!word && (
        <AppText variant="smallStrong" tone="accent" style={styles.word}>
          {word}
        </AppText>
      )}
      <Icon name="chevron-right" tone="accentSoft" />
    </View>
  );
}

const styles = StyleSheet.create({
  // The glyph has a blank edge of its own.
  onward: { flexDirection: 'row', alignItems: 'center', marginRight: -space.xs },
  word: { fontVariant: ['tabular-nums'] },
});
