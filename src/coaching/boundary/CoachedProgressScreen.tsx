import { AppText } from '@/ui/AppText';
import { Screen } from '@/ui/Screen';
import { NativeWardProgress } from '../progress/NativeWardProgress';

export function CoachedProgressScreen({ owner }: { owner: string }) {
  return (
    <Screen title="Наблюдение тренера" subtitle="Режим тренера">
      <AppText tone="soft">Недельные фотоотчёты, замеры, индексы тела и история тренировок.</AppText>
      <NativeWardProgress ward={owner} self weekly />
    </Screen>
  );
}
