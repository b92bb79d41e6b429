import { View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { NativeNutritionPulse } from '@/ui/NativeNutritionPulse';
import type { WardDayDetail } from '../clients/records/wardDay';
import { editorStyle } from '../kit/editorStyle';
import { coachedNutrition } from './coachedNutrition';

interface CoachedPulseProps {
  data: WardDayDetail;
  /** The ward whose assignment is shown. */
  owner: string;
  day: string;
  active?: boolean;
}

/** The day's intake against what the trainer has set, and since when. */
export function CoachedNutritionPulse({ data, owner, day, active }: CoachedPulseProps) {
  const { message, ...goals } = coachedNutrition(data, owner, day);
  const isOwn = data.ward_id === owner && data.day === day;
  return (
    <View style={editorStyle.section}>
      <NativeNutritionPulse actual={isOwn ? data.actual : null} {...goals} active={active} />
      <AppText variant="small" tone="muted">
        {message}
      </AppText>
    </View>
  );
}
