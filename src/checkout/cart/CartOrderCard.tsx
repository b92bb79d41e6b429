import { StyleSheet, View } from 'react-native';
import type { SupplyEnrollment } from '@/supply/records/supplyEnrollment';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { IconButton } from '@/ui/IconButton';
import { space } from '@/ui/theme';

interface CartOrderCardProps {
  enrollment: SupplyEnrollment;
  quantity: number;
  maximum: number;
  disabled: boolean;
  /** Nothing is left to choose. */
  isPaid: boolean;
  onChange: (quantity: number) => void;
}

export function CartOrderCard({
  enrollment,
  quantity,
  maximum,
  disabled,
  isPaid,
  onChange,
}: CartOrderCardProps) {
  const { item, flavor, tier, delivery_pickup_point_snapshot: point } = enrollment;
  return (
    <Card>
      <View>
        <AppText variant="subheading" role="heading" aria-level={2}>
          {item.title}
        </AppText>
        <AppText variant="small" tone="soft">{`${flavor?.title || 'Без вкуса'} · ${tier.title}`}</AppText>
      </View>
      <View>
        <AppText variant="small" tone="muted">
          {point?.title || 'Пункт выдачи'}
        </AppText>
        {!!point?.address_line && <AppText variant="small">{point.address_line}</AppText>}
      </View>
      <View style={styles.line}>
        <AppText tone="soft" style={styles.name}>
          Количество
        </AppText>
        <View style={!isPaid && styles.stepper}>
          {!isPaid && (
            <IconButton
              icon="minus"
              label="Уменьшить количество"
              tone="accent"
              disabled={disabled || quantity <= 1}
              onPress={() => onChange(quantity - 1)}
            />
          )}
          <AppText variant="bodyStrong" aria-live="polite" centered style={styles.quantity}>
            {`${quantity} шт.`}
          </AppText>
          {!isPaid && (
            <IconButton
              icon="plus"
              label="Увеличить количество"
              tone="accent"
              disabled={disabled || quantity >= maximum}
              onPress={() => onChange(quantity + 1)}
            />
          )}
        </View>
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: space.md },
  name: { flexGrow: 1 },
  // The last icon lines up with the texts above; its touch area reaches into the margin.
  stepper: { flexDirection: 'row', alignItems: 'center', marginRight: -space.md },
  quantity: { minWidth: 52 },
});
