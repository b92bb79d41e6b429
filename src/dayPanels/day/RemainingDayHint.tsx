/*
 * Shows a message about the rest of the day, with at most one button under it. The texts and the
 * action come ready made from the card's data, and this component picks only colours, icon and
 * button. The `kind` of the action decides whether a press rebalances or leads to a rebuild.
 */
import { StyleSheet, View } from 'react-native';
import type { JsonRecord } from '@/lib/read';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { radius, space, surfaces } from '@/ui/theme';
import type { RemainingDayCard } from './dayPanel';

interface RemainingDayHintProps extends RemainingDayCard {
  /**
   * Receives the contract carried by the action, unchanged.
   */
  onRebalance?: (contract: JsonRecord) => void;
  /**
   * Needs no data from the card, so it is called without the action.
   */
  onRebuild: () => void;
}

/** Speaks up when what has been eaten no longer fits the rest of the plan. */
export function RemainingDayHint({
  tone,
  title,
  body,
  footer,
  action,
  onRebalance,
  onRebuild,
}: RemainingDayHintProps) {
  // Affects the look only. Whether there is a button depends on `action`, so a locked card may
  // still have one.
  const isLocked = tone === 'locked';
  // Without an action the card says that it is for viewing only, so the missing button is
  // explained.
  return (
    <View style={[styles.card, isLocked && styles.locked]}>
      <View style={styles.message}>
        <Icon
          name={isLocked ? 'basket-outline' : 'chart-timeline-variant'}
          tone={isLocked ? 'warning' : 'accent'}
        />
        <View style={styles.words}>
          <AppText variant="smallStrong">{title}</AppText>
          <AppText variant="small" tone="soft">
            {body}
          </AppText>
          <AppText variant="small" tone="muted">
            {footer}
          </AppText>
          {!action && (
            <AppText variant="meta" tone="muted">
              Только просмотр
            </AppText>
          )}
        </View>
      </View>
      {action?.kind === 'rebalance' && (
        <Button
          variant="secondary"
          compact
          label={action.label}
          busy={action.isBusy}
          onPress={() => onRebalance?.(action.contract)}
        />
      )}
      {action?.kind === 'rebuild' && (
        <Button variant="secondary" compact label="Собери рацион" onPress={onRebuild} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: space.sm, padding: space.md, borderRadius: radius.row, backgroundColor: surfaces.control },
  locked: { backgroundColor: surfaces.warning },
  message: { flexDirection: 'row', gap: space.md },
  words: { flex: 1, gap: space.xxs },
});
