/*
 * Draws a short text in a pill. With `good` set, background and text both take the success look;
 * when it is false or left out, they keep the neutral one.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { radius, space, surfaces } from '@/ui/theme';

export function Badge({ text, good }: { text: string; good?: boolean }) {
  return (
    <View style={[styles.badge, good && styles.good]}>
      <AppText variant="meta" tone={good ? 'success' : 'soft'}>
        {text}
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  badge: {
    paddingHorizontal: 10,
    paddingVertical: space.xs,
    borderRadius: radius.pill,
    backgroundColor: surfaces.control,
  },
  good: { backgroundColor: surfaces.success },
});
