/*
 * Draws the evening entry as one pressable rail whose words, icons and colour come from a table
 * row picked by `form`. It holds no state: the caller decides both the form and what a press does,
 * and the closed form can be pressed like the others. The arrangement depends on text size and
 * screen width alone, not on the form.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { IconRing } from '@/ui/IconRing';
import { Onward } from '@/ui/Onward';
import { Tappable } from '@/ui/Tappable';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { useNarrowScreen } from '@/ui/useNarrowScreen';
import { VmPremiumPanel } from '@/ui/VmPremiumPanel';
import type { EveningForm } from './dayProgress';
import { useIsCramped } from './useIsCramped';

/**
 * `form` is the key, so each value of `EveningForm` needs a row here. `as const` keeps the icons
 * and tones as literal types instead of plain strings, so that the components' props can check
 * them.
 */
const FORMS = {
  closed: {
    icon: 'weather-night',
    tone: 'accentSoft',
    value: 'сегодня — после ужина',
    hintIcon: 'history',
    hint: 'архив дней',
    action: 'Открыть',
  },
  open: {
    icon: 'shield-moon-outline',
    tone: 'accent',
    value: 'готова к заполнению',
    hintIcon: 'clock-outline',
    hint: 'ужин отмечен',
    action: 'Заполнить',
  },
  saved: {
    icon: 'shield-check-outline',
    tone: 'success',
    value: 'сохранена сегодня',
    hintIcon: 'clock-outline',
    hint: 'разбор готов',
    action: 'Смотреть',
  },
} as const;

export function EveningCard({ form, onPress }: { form: EveningForm; onPress: () => void }) {
  // The closed form uses its tone for the ring alone and mutes its value line; the other two
  // colour both.
  const { icon, tone, value, hintIcon, hint, action } = FORMS[form];
  const largeText = useLargeText();
  const narrowScreen = useNarrowScreen();
  // Two separate switches. Large text turns the whole card into a column, while a cramped or
  // narrow layout folds only the right-hand part, hint over action. When both hold, that part has
  // the full width of the column, so it stays a row and only the hint keeps its icon beside the
  // word.
  const cramped = useIsCramped() || narrowScreen;
  return (
    <Tappable onPress={onPress}>
      <VmPremiumPanel variant="rail" contentStyle={[styles.card, largeText && styles.stacked]}>
        <View style={styles.subject}>
          <IconRing name={icon} tone={tone} />
          <View style={styles.words}>
            <AppText variant="smallStrong">Вечерняя карта</AppText>
            <AppText variant="meta" tone={form === 'closed' ? 'muted' : tone}>
              {value}
            </AppText>
          </View>
        </View>
        <View style={cramped && !largeText ? styles.restStacked : styles.rest}>
          <View style={cramped ? styles.hintInLine : styles.hint}>
            <Icon name={hintIcon} size={16} tone="muted" />
            <AppText variant="meta" tone="muted" style={styles.hintWord}>
              {hint}
            </AppText>
          </View>
          <Onward word={action} />
        </View>
      </VmPremiumPanel>
    </Tappable>
  );
}

/**
 * `subject` grows into the free width, which pushes the hint and the action to the far edge.
 * `stacked` follows `card` in the style list, so its direction, alignment and vertical padding
 * win.
 */
const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm,
    minHeight: 56,
    paddingHorizontal: space.md,
    paddingVertical: space.xs,
  },
  stacked: { flexDirection: 'column', alignItems: 'stretch', paddingVertical: space.md },
  subject: { flexGrow: 1, flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: space.sm },
  words: { flex: 1 },
  rest: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: space.md },
  restStacked: { alignItems: 'flex-end' },
  hint: { alignItems: 'center', gap: space.xxs },
  hintInLine: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: space.xs },
  hintWord: { flexShrink: 1, fontSize: 11 },
});
