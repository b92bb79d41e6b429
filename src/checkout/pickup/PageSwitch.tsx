/*
 * Shows the page number between two buttons and keeps no state: a press hands its step to
 * `onTurn`, and the new page comes back through the props.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { space } from '@/ui/theme';

interface PageSwitchProps {
  /** From 1. */
  page: number;
  /**
   * Alone decides whether the forward button works, as the number of pages isn't known here.
   */
  hasMore: boolean;
  /**
   * Read aloud with the page it leads to: on page 2, «Далее» becomes «Далее, страница 3».
   */
  nextLabel: string;
  /** `step` is -1 or 1. */
  onTurn: (step: number) => void;
}

/** Below a page of points. */
export const PageSwitch = ({ page, hasMore, nextLabel, onTurn }: PageSwitchProps) => (
  <View style={styles.row}>
    <Button
      compact
      variant="secondary"
      label="Назад"
      aria-label={`Назад, страница ${page - 1}`}
      disabled={page <= 1}
      onPress={() => onTurn(-1)}
    />
    <AppText variant="bodyStrong" aria-label={`Страница ${page}`}>
      {page}
    </AppText>
    <Button
      compact
      variant="secondary"
      label={nextLabel}
      aria-label={`${nextLabel}, страница ${page + 1}`}
      disabled={!hasMore}
      onPress={() => onTurn(1)}
    />
  </View>
);

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: space.md,
    paddingVertical: space.md,
  },
});
