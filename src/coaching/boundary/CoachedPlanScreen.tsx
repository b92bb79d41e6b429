import { router } from 'expo-router';
import { Screen } from '@/ui/Screen';
import { NativeWorkouts } from '../training/NativeWorkouts';

export function CoachedPlanScreen({ owner }: { owner: string }) {
  return (
    <Screen title="Режим тренера">
      <NativeWorkouts
        wardId={owner}
        self
        trainerTargetsOnly
        onOpenNutrition={(ymd) => router.push({ pathname: '/coached-ration', params: { ymd } })}
      />
    </Screen>
  );
}
