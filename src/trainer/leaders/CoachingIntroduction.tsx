import { View } from 'react-native';
import type { CoachingRole } from '@/coaching/mode/coachingRole';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';

/** How the trainer programme works, for a member who isn't in it. */
export function CoachingIntroduction({ status }: { status: CoachingRole['trainer_status'] }) {
  if (status === 'active' || status === 'suspended') return null;
  return (
    <View>
      <AppText variant="heading" role="heading" aria-level={2}>
        Стать тренером может каждый
      </AppText>
      <Card>
        <AppText variant="bodyStrong">Вести тренировки и питание необязательно.</AppText>
      </Card>
    </View>
  );
}
