/*
 * Sets a strong heading over a muted paragraph. Callers may pass a text that can be empty without
 * checking it, as no heading is then left standing alone.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { space } from '@/ui/theme';

/** A paragraph under its heading; nothing without a text. */
export function Note({ title, text }: { title: string; text: string }) {
  if (!text) return null;
  return (
    <View style={styles.note}>
      <AppText variant="smallStrong">{title}</AppText>
      <AppText variant="small" tone="muted">
        {text}
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({ note: { gap: space.xxs } });
