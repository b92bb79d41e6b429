/*
 * Shows a remark on a quiet panel, with a button under it that calls `onTypeValues`. Given as the
 * list's `empty`, it appears only once the search has ended without an error and without lines.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from './AppText';
import { Button } from './Button';
import { radius, space, surfaces } from './theme';

/** For a `FoodSearchList` without foods: a member can always type the food's values instead. */
export function FoodSearchPrompt({ text, onTypeValues }: { text: string; onTypeValues: () => void }) {
  return (
    <View style={styles.prompt}>
      <AppText role="status" variant="small" tone="soft" centered>
        {text}
      </AppText>
      <Button variant="quiet" label="Ввести вручную" onPress={onTypeValues} />
    </View>
  );
}

const styles = StyleSheet.create({
  prompt: {
    paddingHorizontal: space.md,
    paddingTop: space.lg,
    borderRadius: radius.control,
    backgroundColor: surfaces.control,
  },
});
