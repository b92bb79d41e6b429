import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Segmented } from '@/ui/Segmented';
import { space, TOUCH_SIZE } from '@/ui/theme';
import type { RationActions } from '../builder/createRationBuilder';
import type { RationState } from '../builder/rationState';

export function MealTabs({ state, actions }: { state: RationState; actions: RationActions }) {
  const { coached, schedule, meal } = state;
  return (
    <View>
      <View style={[styles.heading, coached && styles.alone]}>
        <AppText variant="subheading" role="heading" aria-level={2}>
          Еда
        </AppText>
        {!coached && (
          <Button
            compact
            variant="quiet"
            icon="fridge-outline"
            label="Мои продукты"
            onPress={() => router.push('/plan/food-library')}
            style={styles.library}
          />
        )}
      </View>
      <Segmented
        snug
        label="Приём пищи"
        options={schedule.map(({ slot, title }) => ({ value: slot, label: title }))}
        selected={meal.slot}
        onPress={actions.toggleMeal}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  heading: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    minHeight: TOUCH_SIZE,
    marginTop: -space.sm,
    paddingLeft: space.md,
  },
  alone: { minHeight: 0, marginTop: 0, paddingBottom: space.xs },
  library: { paddingHorizontal: space.md },
});
