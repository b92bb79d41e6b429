import { StyleSheet, View } from 'react-native';
import { AppText } from './AppText';
import { Spinner } from './Spinner';
import { space } from './theme';

/** A spinner over a line, in the middle of the room there is. */
export function Loading({ text }: { text: string }) {
  return (
    <View role="status" aria-live="polite" style={styles.loading}>
      <Spinner size={32} />
      <AppText tone="muted" centered>
        {text}
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  loading: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.lg,
    paddingVertical: space.xl,
  },
});
