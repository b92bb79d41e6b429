/*
 * Shows one offer for the day as a tinted card with a heading, a text, an optional footer and a
 * button. The card's kind picks the icons and the color from a fixed table, while the wording and
 * the button's state come ready in the card itself. The words sit in a polite live region, so a
 * screen reader can announce a changed offer without interrupting; the button stays outside that
 * region.
 */
import type { Ref } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Icon, type IconName } from '@/ui/Icon';
import { radius, space, withOpacity } from '@/ui/theme';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import type { OfferCard } from '../offers/offerCard';

const { amber, blue } = vmPremiumTheme.colors;

/**
 * The satisfies check makes a new offer kind without an entry here a compile error, so the lookup
 * by kind below needs no fallback.
 */
const LOOKS = {
  rebalance: { icon: 'chart-timeline-variant', color: blue, buttonIcon: 'auto-fix' },
  rebalance_purchased: { icon: 'basket-outline', color: amber, buttonIcon: 'auto-fix' },
  inventory: { icon: 'basket-outline', color: amber, buttonIcon: 'basket-outline' },
  rebuild: { icon: 'silverware-fork-knife', color: blue, buttonIcon: 'tune-variant' },
  recount: { icon: 'chart-timeline-variant', color: blue, buttonIcon: 'check' },
} satisfies Record<OfferCard['kind'], { icon: IconName; color: string; buttonIcon: IconName }>;

interface OfferPanelProps {
  card: OfferCard;
  onPress: () => void;
  /**
   * Lands on the outermost view, so measuring it covers the padding, the border and the button as
   * well as the words.
   */
  ref: Ref<View>;
}

/** Its button is never the filled one: the meal's own confirmation comes first. */
export function OfferPanel({ card, onPress, ref }: OfferPanelProps) {
  const { icon, color, buttonIcon } = LOOKS[card.kind];
  // Busy and enabled are passed on separately: a busy card is dimmed by this panel only if it is
  // also not enabled.
  const { label, isEnabled, isBusy } = card.button;
  // Border and background are the same color at 30% and 6% opacity, so a kind needs just one color
  // in the table.
  const tint = { borderColor: withOpacity(color, 0.3), backgroundColor: withOpacity(color, 0.06) };

  return (
    <View ref={ref} style={[styles.card, tint]}>
      <View role="status" aria-live="polite" style={styles.words}>
        <View style={styles.header}>
          <Icon name={icon} color={color} />
          <AppText variant="bodyStrong" role="heading" aria-level={2} style={styles.title}>
            {card.title}
          </AppText>
        </View>
        <AppText variant="small" tone="soft">
          {card.text}
        </AppText>
        {!!card.footer && (
          <AppText variant="small" tone="accent">
            {card.footer}
          </AppText>
        )}
      </View>
      <Button
        variant="secondary"
        compact
        icon={buttonIcon}
        label={label}
        busy={isBusy}
        disabled={!isEnabled}
        onPress={onPress}
        style={[styles.button, !isEnabled && styles.disabled]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: space.sm, padding: space.sm, borderRadius: radius.panel, borderWidth: 1 },
  words: { gap: space.xs, paddingHorizontal: space.md, paddingTop: space.xs },
  header: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  title: { flex: 1 },
  button: { alignSelf: 'stretch' },
  // Its label says why there is nothing to press, so it stays easier to read than other disabled buttons.
  disabled: { opacity: 0.58 },
});
