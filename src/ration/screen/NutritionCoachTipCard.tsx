import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText, textStyles } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { Spinner } from '@/ui/Spinner';
import { Tappable } from '@/ui/Tappable';
import { radius, space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { useShortScreen } from '@/ui/useShortScreen';
import { VmPremiumPanel } from '@/ui/VmPremiumPanel';
import type { RationSalesHint } from '../advice/salesHint';
import type { NutritionTip } from '../advice/tipsClient';

const FOLDED_LINES = 2;
const BADGE_SIZE = 36;

const TONE_COLORS = new Map([
  ['warning', '#E9B84A'],
  ['success', '#33D17A'],
  ['soft_sale', '#7EDFE7'],
]);

interface TipCardProps {
  tip: NutritionTip | null;
  /** Stands in for whatever the tip lacks. */
  fallback: RationSalesHint | null;
  loading: boolean;
  onPress: () => void;
}

/** Folded, it is as tall whatever it says: a new tip must not move the meal under the member's finger. */
export function NutritionCoachTipCard({ tip, fallback, loading, onPress }: TipCardProps) {
  const [isOpen, setOpen] = useState(false);
  const largeText = useLargeText();
  const shortScreen = useShortScreen();
  const title = tip?.title || 'Подсказка';
  const text = tip?.text || fallback?.text || (loading && 'Подбираю подсказку по рациону…');
  const label = tip?.buttonLabel || fallback?.cta;
  const iconColor = TONE_COLORS.get(tip?.tone ?? '') ?? '#FF4A4A';

  if (!text) return null;
  return (
    <VmPremiumPanel>
      <Tappable
        aria-label={`${title}. ${text}`}
        aria-expanded={isOpen}
        onPress={() => setOpen(!isOpen)}
        style={styles.tip}
      >
        {!largeText && (
          <View style={[styles.badge, { borderColor: iconColor }]}>
            {loading ? <Spinner /> : <Icon name="lightbulb-outline" size={22} color={iconColor} />}
          </View>
        )}
        <View style={styles.words}>
          <AppText variant="smallStrong">{title}</AppText>
          {(isOpen || !largeText) && (
            <AppText
              variant={isOpen ? 'small' : 'meta'}
              tone="soft"
              numberOfLines={isOpen ? undefined : FOLDED_LINES}
              style={styles.text}
            >
              {text}
            </AppText>
          )}
        </View>
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} tone="muted" />
      </Tappable>
      {!!label && (isOpen || !(shortScreen || largeText)) && (
        <Button compact variant="quiet" label={label} onPress={onPress} style={!largeText && styles.button} />
      )}
    </VmPremiumPanel>
  );
}

const styles = StyleSheet.create({
  tip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    paddingHorizontal: space.md,
    paddingVertical: space.sm,
  },
  badge: {
    width: BADGE_SIZE,
    height: BADGE_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.pill,
    borderWidth: 1,
  },
  words: { flex: 1 },
  text: { minHeight: FOLDED_LINES * textStyles.meta.lineHeight },
  // Its label lines up with the text above.
  button: { marginLeft: BADGE_SIZE + space.sm - 1, marginTop: -space.md, maxWidth: '85%' },
});
