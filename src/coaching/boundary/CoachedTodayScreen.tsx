import { router } from 'expo-router';
import { useEffect, useMemo, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatDay, type LocalDay } from '@/lib/localDay';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { RefreshFailureLine } from '@/ui/RefreshFailure';
import { Screen } from '@/ui/Screen';
import { useTextScale } from '@/ui/textScale';
import { space } from '@/ui/theme';
import { VmGoalMetricCard } from '@/ui/VmGoalMetricCard';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import type { WardDayDetail, WardFood } from '../clients/records/wardDay';
import { coachedNutrition } from '../food/coachedNutrition';
import { NativeDayFeedback } from '../food/NativeDayFeedback';
import { EditorAction } from '../kit/EditorAction';
import { EditorRow } from '../kit/EditorRow';
import { CoachingActivity } from '../training/CoachingActivity';
import { createWaterOfDay } from './createWaterOfDay';
import { useCoachedDay } from './useCoachedDay';

const { nutrient } = vmPremiumTheme;

const NUTRIENTS = [
  { name: 'kcal', label: 'Калории', icon: 'fire', unit: 'ккал', color: nutrient.calories },
  { name: 'protein', label: 'Белки', icon: 'food-steak', unit: 'г', color: nutrient.protein },
  { name: 'fat', label: 'Жиры', icon: 'water-outline', unit: 'г', color: nutrient.fat },
  { name: 'carbs', label: 'Углеводы', icon: 'barley', unit: 'г', color: nutrient.carbs },
] as const;

const GLASS_ML = 250;

/** A coached member's day as their trainer has set it up. */
export function CoachedTodayScreen({ owner }: { owner: string }) {
  const { day, value, message, refresh } = useCoachedDay(owner);
  const [refreshing, setRefreshing] = useState(false);
  const place = `${owner} ${day}`;

  async function pull() {
    setRefreshing(true);
    await refresh();
    setRefreshing(false);
  }

  return (
    <Screen
      title="Сегодня"
      subtitle={`${formatDay(day)} · С тренером`}
      refresh={{ refreshing, onRefresh: () => void pull() }}
      footer={
        !!message && <RefreshFailureLine text={message} retrying={refreshing} onRetry={() => void pull()} />
      }
    >
      <NutritionCard
        detail={value?.detail ?? null}
        owner={owner}
        day={day}
        otherwise={message ? '' : 'Загружаем назначения тренера…'}
      />
      <WaterCard key={place} day={day} />
      <CoachingActivity
        userId={owner}
        day={day}
        fallbackDenies
        fallback={() => <AppText tone="muted">Сегодня тренировка не назначена.</AppText>}
      />
      <NativeDayFeedback key={`feedback ${place}`} owner={owner} ward={owner} day={day} />
      <FoodCard food={value?.detail.food ?? []} />
    </Screen>
  );
}

interface NutritionCardProps {
  detail: WardDayDetail | null;
  owner: string;
  day: LocalDay;
  /** What to say without a detail. */
  otherwise: string;
}

function NutritionCard({ detail, owner, day, otherwise }: NutritionCardProps) {
  const nutrition = detail && coachedNutrition(detail, owner, day);
  const minWidth = 120 * useTextScale();
  return (
    <Card variant="hero" title="Питание сегодня">
      <AppText variant="small" tone="soft">
        {nutrition?.message ?? otherwise}
      </AppText>
      <View style={styles.grid}>
        {NUTRIENTS.map(({ name, ...look }) => {
          const current = detail?.actual?.[name];
          const target = nutrition?.targets?.[name];
          return (
            <VmGoalMetricCard
              key={name}
              {...look}
              current={current ?? 0}
              valueLabel={wholeOrUnknown(current)}
              target={target ?? 0}
              targetLabel={wholeOrUnknown(target)}
              overflowRisk
              style={[styles.cell, { minWidth }]}
            />
          );
        })}
      </View>
      <EditorAction
        // With a workout, saving that one is the screen's main action.
        variant={detail?.workouts.length === 0 ? 'primary' : 'secondary'}
        label="Добавить еду · мой рацион"
        onPress={() => router.push('/coached-ration')}
      />
    </Card>
  );
}

const wholeOrUnknown = (amount?: number) => (amount === undefined ? '—' : String(Math.round(amount)));

function WaterCard({ day }: { day: LocalDay }) {
  const water = useMemo(() => createWaterOfDay(day), [day]);
  useEffect(() => void water.read(), [water]);
  const { ml, message } = useSyncExternalStore(water.subscribe, water.get);
  return (
    <Card>
      <View style={styles.heading}>
        <AppText variant="subheading" role="heading" aria-level={2}>
          Вода
        </AppText>
        <AppText variant="heading" aria-live="polite">
          {`${ml ?? '—'} мл`}
        </AppText>
      </View>
      <EditorRow>
        <EditorAction label="−250 мл" disabled={ml === null} onPress={() => void water.add(-GLASS_ML)} />
        <EditorAction label="+250 мл" disabled={ml === null} onPress={() => void water.add(GLASS_ML)} />
      </EditorRow>
      {!!message && (
        <AppText variant="small" tone="warning" aria-live="polite">
          {message}
        </AppText>
      )}
    </Card>
  );
}

function FoodCard({ food }: { food: WardFood[] }) {
  if (food.length === 0) return null;
  return (
    <Card title="Записано за день">
      {food.map(({ name, grams }, place) => (
        <AppText key={place} tone="soft">{`${name} · ${grams ?? '—'} г`}</AppText>
      ))}
    </Card>
  );
}

const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  heading: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    columnGap: space.md,
  },
  cell: { flexGrow: 1, flexBasis: '40%' },
});
