import { StyleSheet } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Onward } from '@/ui/Onward';
import { Tappable } from '@/ui/Tappable';
import { space, TOUCH_SIZE } from '@/ui/theme';
import { VmPremiumPanel } from '@/ui/VmPremiumPanel';

export function RationBuilderRow({ onPress }: { onPress: () => void }) {
  return (
    <Tappable onPress={onPress}>
      <VmPremiumPanel variant="rail" contentStyle={styles.row}>
        <Icon name="bowl-mix-outline" tone="accent" />
        <AppText variant="smallStrong" tone="soft" style={styles.label}>
          Собрать рацион вручную
        </AppText>
        <Onward />
      </VmPremiumPanel>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    minHeight: TOUCH_SIZE,
    paddingHorizontal: space.lg,
    paddingVertical: space.sm,
  },
  label: { flex: 1 },
});
