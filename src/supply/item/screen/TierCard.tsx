/*
 * Draws one level as a card with its volume and stock label, and with reservation details that
 * unfold under the selected one. The selection and the ribbon both belong to the parent: each card
 * gets the same ribbon, and only the selected card mounts a panel for it. Head and handle both
 * report a press through onPress together with whether the card was selected, and the parent
 * decides between toggling and opening. Stock changes only the label and its tone, so a level that
 * can't be ordered can still be selected and read.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { RibbonHandle, RibbonPanel } from '@/ui/Ribbon';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, selectedLook, space, surfaces } from '@/ui/theme';
import type { useRibbon } from '@/ui/useRibbon';
import type { SupplyParticipationTier } from '../../records/supplyTier';
import { getTierStockLabel, isTierOrderAllowedByStock } from '../tierStock';
import {
  buildTierReservationMetrics,
  formatTierLevelTitle,
  formatTierReservationConfirmation,
  formatTierSupplyVolume,
} from '../tierTexts';

interface TierCardProps {
  tier: SupplyParticipationTier;
  /**
   * Expected to be true for one card at most, because the selected one shows its panel on the
   * shared ribbon.
   */
  isSelected: boolean;
  /** Of the selected tier. */
  details: ReturnType<typeof useRibbon>;
  /** Selects the tier, and opens or closes its details. */
  onPress: (tierId: string, wasSelected: boolean) => void;
}

/** A size of the package. What joining with it books against the quotas can be pulled out from under it. */
export function TierCard({ tier, isSelected, details, onPress }: TierCardProps) {
  // The phase alone would mark all cards as open, since they share the ribbon. Any phase other
  // than 'open' counts as closed for the labels and the chevron.
  const isOpen = isSelected && details.phase === 'open';
  const level = formatTierLevelTitle(tier.title);
  // The weight in the reservation preview takes precedence. `??` falls back only on null or
  // undefined, so a weight of 0 in the preview would be kept.
  const volume = formatTierSupplyVolume(tier.reservation_preview.package_weight_g ?? tier.package_weight_g);
  // Passes isSelected as it was drawn, before the press changes anything; the parent relies on
  // that to tell folding the current level from moving to another.
  const unfold = () => onPress(tier.id, isSelected);
  // Names what the next press will do, not the present state, and is shared by the spoken labels
  // of the head and the handle.
  const verb = isOpen ? 'Свернуть' : 'Развернуть';
  // The handle can be pressed on any card but pulled only on the selected one, as the others have
  // no panel to pull out. The selected look comes after the base style so that it can override it.
  return (
    <View style={[styles.card, isSelected && selectedLook]}>
      <Tappable
        aria-label={`${isSelected ? 'Выбранный' : 'Выбрать'} уровень ${level}, ${volume}. ${verb} подробности`}
        aria-expanded={isOpen}
        onPress={unfold}
        style={styles.head}
      >
        <View style={[styles.badge, isSelected && selectedLook]}>
          <AppText variant="subheading" tone={isSelected ? 'accent' : 'soft'}>
            {level}
          </AppText>
        </View>
        <View style={styles.volume}>
          <AppText variant="meta" tone="muted">
            Объём обеспечения
          </AppText>
          <AppText variant="bodyStrong" numberOfLines={1}>
            {volume}
          </AppText>
        </View>
        {isSelected && (
          <View style={styles.chosen}>
            <Icon name="check" size={16} tone="accent" />
            <AppText variant="meta" tone="accent">
              выбран
            </AppText>
          </View>
        )}
      </Tappable>

      <View style={styles.foot}>
        <AppText
          variant="meta"
          tone={isTierOrderAllowedByStock(tier) ? 'muted' : 'warning'}
          style={styles.stock}
        >
          {getTierStockLabel(tier)}
        </AppText>
        <RibbonHandle
          ribbon={details}
          pullable={isSelected}
          aria-label={`${verb} подробности уровня`}
          aria-expanded={isOpen}
          onPress={unfold}
          style={styles.handle}
        >
          <View style={styles.pullMark} />
          <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={18} tone="accentSoft" />
        </RibbonHandle>
      </View>
      {isSelected && (
        <RibbonPanel ribbon={details}>
          <Reservation tier={tier} />
        </RibbonPanel>
      )}
    </View>
  );
}

/**
 * Lives inside the panel of the selected card, so the metrics are built for one tier at a time.
 */
function Reservation({ tier }: { tier: SupplyParticipationTier }) {
  // Can come out empty, and the note is then left out along with its icon. The `!!` in front of it
  // matters: a bare empty string inside a View counts as text outside a Text element, which React
  // Native doesn't allow.
  const confirmation = formatTierReservationConfirmation(tier.reservation_preview, tier.quota_open_text);
  // Metrics stand two to a line, growing from a basis of 40%. The one with the id 'energy' has a
  // basis of 100% and so takes a line to itself. The accent of a metric colours both its dot and
  // its value.
  return (
    <View style={styles.details}>
      <View style={styles.metrics}>
        {buildTierReservationMetrics(tier.reservation_preview).map(({ id, label, value, accent }) => (
          <View key={id} style={[styles.metric, id === 'energy' && styles.wholeLine]}>
            <View style={styles.label}>
              <View style={[styles.dot, { backgroundColor: accent }]} />
              <AppText variant="meta" tone="muted" style={styles.shrinking}>
                {label}
              </AppText>
            </View>
            <AppText variant="bodyStrong" color={accent}>
              {value}
            </AppText>
          </View>
        ))}
      </View>
      {!!confirmation && (
        <View style={styles.confirmation}>
          <Icon name="information-outline" size={16} tone="accent" />
          <AppText variant="meta" tone="soft" style={styles.shrinking}>
            {confirmation}
          </AppText>
        </View>
      )}
    </View>
  );
}

/**
 * `badge` is at least 44 by 44 and widens with a longer level name, but never beyond the row. As
 * `head` may wrap, the volume and the chosen mark can move to further lines when the badge leaves
 * them no room.
 */
const styles = StyleSheet.create({
  card: {
    borderRadius: radius.row,
    borderWidth: 1,
    borderColor: lines.soft,
    backgroundColor: surfaces.card,
  },
  head: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: space.md,
    paddingHorizontal: space.md,
    paddingTop: space.md,
  },
  badge: {
    minWidth: 44,
    minHeight: 44,
    maxWidth: '100%',
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: space.sm,
    borderRadius: space.md,
    borderWidth: 1,
    borderColor: lines.soft,
    backgroundColor: surfaces.control,
  },
  volume: { flexGrow: 1, flexShrink: 1 },
  chosen: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
  foot: { flexDirection: 'row', alignItems: 'center', paddingLeft: space.md },
  stock: { flex: 1 },
  handle: { flexDirection: 'row', alignItems: 'center', gap: space.sm, paddingHorizontal: space.md },
  pullMark: { width: 28, height: 3, borderRadius: radius.pill, backgroundColor: lines.control },
  details: { gap: space.sm, paddingHorizontal: space.xs, paddingBottom: space.sm },
  metrics: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  metric: {
    flexGrow: 1,
    flexBasis: '40%',
    gap: space.xxs,
    padding: space.sm,
    borderRadius: space.md,
    backgroundColor: surfaces.control,
  },
  wholeLine: { flexBasis: '100%' },
  label: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
  dot: { width: 6, height: 6, borderRadius: radius.pill },
  shrinking: { flexShrink: 1 },
  confirmation: { flexDirection: 'row', gap: space.sm },
});
