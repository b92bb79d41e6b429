import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { LocalDay } from '@/lib/localDay';
import { AppText } from '@/ui/AppText';
import { space } from '@/ui/theme';
import { useToday } from '@/ui/useToday';
import { NativeDayFeedback } from '../food/NativeDayFeedback';
import { NativeWardNutrition } from '../food/NativeWardNutrition';
import { RegimePanel } from '../kit/RegimePanel';
import { type RegimeTab, RegimeTabs } from '../kit/RegimeTabs';
import { TrainingCalendar } from '../kit/TrainingCalendar';
import { CoachingActivity } from './CoachingActivity';

interface NativeWorkoutsProps {
  /** The signed-in member, who sees their own day. */
  wardId: string;
  self: true;
  /** For a coached member, whose targets come from the trainer. */
  trainerTargetsOnly?: boolean;
  /** Takes the place of the food diary. */
  onOpenNutrition?: (day: LocalDay) => void;
}

/** One day of a member's regime: its food, its training and what the trainer says of it. */
export function NativeWorkouts({ wardId, trainerTargetsOnly = false, onOpenNutrition }: NativeWorkoutsProps) {
  const today = useToday();
  /** None follows the date: the screen may stay open for days. */
  const [chosen, setChosen] = useState<LocalDay | null>(null);
  const day = chosen ?? today;
  const [tab, setTab] = useState<RegimeTab>('nutrition');
  const place = `${wardId} ${day}`;
  return (
    <View style={styles.regime}>
      <TrainingCalendar value={day} onChange={(picked) => setChosen(picked === today ? null : picked)} />
      <RegimeTabs value={tab} onChange={setTab} includeProgress={false} />
      <RegimePanel active={tab === 'nutrition'}>
        <NativeWardNutrition
          key={place}
          owner={wardId}
          ward={wardId}
          day={day}
          active={tab === 'nutrition'}
          trainerTargetsOnly={trainerTargetsOnly}
          onOpenNutrition={onOpenNutrition}
        />
      </RegimePanel>
      <RegimePanel active={tab === 'training'}>
        <CoachingActivity
          userId={wardId}
          day={day}
          fallbackDenies
          fallback={() => <AppText tone="muted">На эту дату тренировок нет.</AppText>}
        />
      </RegimePanel>
      <NativeDayFeedback key={place} owner={wardId} ward={wardId} day={day} />
    </View>
  );
}

const styles = StyleSheet.create({ regime: { gap: space.md } });
