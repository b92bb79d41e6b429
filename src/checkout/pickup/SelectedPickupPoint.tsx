import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';

interface SelectedPickupPointProps {
  title: string;
  address: string;
  choosing: boolean;
  onChoose: () => void;
}

/**
 * The selected point with the button that takes it. It belongs into the screen's footer: the list and the map are far
 * taller than a phone.
 */
export function SelectedPickupPoint({ title, address, choosing, onChoose }: SelectedPickupPointProps) {
  const largeText = useLargeText();
  return (
    <>
      <View role="status" aria-live="polite" style={styles.point}>
        {!largeText && (
          <AppText variant="eyebrow" tone="accentSoft">
            Выбранный ПВЗ
          </AppText>
        )}
        <AppText variant="bodyStrong" numberOfLines={1}>
          {title}
        </AppText>
        {!largeText && (
          <AppText variant="small" tone="muted">
            {address}
          </AppText>
        )}
      </View>
      <Button label="Выбрать этот ПВЗ" busy={choosing} onPress={onChoose} />
    </>
  );
}

const styles = StyleSheet.create({ point: { gap: space.xxs } });
