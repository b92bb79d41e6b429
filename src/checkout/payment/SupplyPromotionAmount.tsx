import { useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { TextField } from '@/ui/TextField';
import { space, TOUCH_SIZE } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { Promotion } from './createPromotion';
import { formatPromotionAmount } from './promotionOffer';

interface SupplyPromotionAmountProps {
  promotion: Promotion;
  /** While the cart is looked for, or a payment prepared. */
  disabled: boolean;
}

/** The code and what it takes off. The sum itself stands beside the button that pays it. */
export function SupplyPromotionAmount({ promotion, disabled }: SupplyPromotionAmountProps) {
  const largeText = useLargeText();
  const { text, busy, blocked, locked, error, offer } = useSyncExternalStore(
    promotion.subscribe,
    promotion.get,
  );
  const canApply = !disabled && !busy && text.trim() !== '';
  const apply = () => void (canApply && promotion.apply(text));
  return (
    <Card>
      <View style={[styles.entry, !largeText && styles.row]}>
        <TextField
          label="Промокод"
          placeholder="Введите код"
          value={text}
          onChangeText={promotion.type}
          readOnly={disabled || busy || locked}
          maxLength={32}
          autoCapitalize="characters"
          autoCorrect={false}
          autoComplete="off"
          enterKeyHint="done"
          onSubmitEditing={apply}
          style={styles.field}
        />
        <Button
          variant="secondary"
          label={busy && text ? '…' : 'Применить'}
          aria-label="Применить промокод"
          disabled={!canApply}
          onPress={apply}
          style={styles.apply}
        />
      </View>
      {!!error && (
        <AppText role="alert" aria-live="polite" variant="small" tone="danger">
          {error}
        </AppText>
      )}
      {offer && (
        <View>
          <AppText variant="small" tone="success">
            {`Промокод: −${formatPromotionAmount(offer.discount_minor)}`}
          </AppText>
          {offer.personal_benefit_minor > 0 && (
            <AppText variant="small" tone="success">
              {`Личная льгота: −${formatPromotionAmount(offer.personal_benefit_minor)}`}
            </AppText>
          )}
        </View>
      )}
      {/* Also beside an empty field: there may be an offer of a code wiped by hand, or a code that wasn't read. */}
      {(text !== '' || offer || (blocked && !busy)) && !locked && (
        <Button
          compact
          variant="quiet"
          label="Убрать промокод"
          disabled={busy || disabled}
          onPress={() => void promotion.apply('')}
          style={styles.remove}
        />
      )}
      <AppText variant="small" tone="muted">
        Скидка складывается с личной льготой. Доставка и индивидуальная цена исключены.
      </AppText>
    </Card>
  );
}

const styles = StyleSheet.create({
  entry: { gap: space.sm },
  row: { flexDirection: 'row', alignItems: 'flex-end' },
  field: { flexGrow: 1, flexShrink: 1 },
  // As tall as the field with its outline.
  apply: { minHeight: TOUCH_SIZE + 2 },
  // Its label lines up with the texts above.
  remove: { marginLeft: -space.lg },
});
