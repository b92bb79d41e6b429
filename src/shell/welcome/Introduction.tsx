/*
 * Opens the welcome screen with the logo, a headline, a short promise and a pill for each thing
 * the app covers. The layout follows the text size as well as the window: large text stacks logo
 * and headline, the headline's variant depends on the width relative to the text scale, and the
 * pills wrap by a width that grows with it.
 */
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Icon, type IconName } from '@/ui/Icon';
import { useTextScale } from '@/ui/textScale';
import { radius, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { BrandMark } from '../brand/BrandMark';
import { Emblem } from '../brand/Emblem';

interface Capability {
  icon: IconName;
  label: string;
}

/**
 * The label doubles as the React key, so it must be unique.
 */
const CAPABILITIES: Capability[] = [
  { icon: 'silverware-fork-knife', label: 'Питание' },
  { icon: 'dumbbell', label: 'Тренировки' },
  { icon: 'chart-line', label: 'Прогресс' },
  { icon: 'cart-outline', label: 'Снабжение' },
];

/** With less, the large title would take a line for each word beside the logo. */
const ROOMY_WIDTH = 390;

export function Introduction() {
  const largeText = useLargeText();
  // Dividing by the scale measures the window in terms of the text: 430 wide at scale 1 stays 430
  // and gets 'display', while at 1.2 it counts as about 358 and gets 'title'.
  const roomy = useWindowDimensions().width / useTextScale() >= ROOMY_WIDTH;
  return (
    <Card variant="hero" contentStyle={styles.panel}>
      <View style={largeText ? styles.stacked : styles.sideBySide}>
        <View style={styles.logo}>
          <Emblem size={60}>
            <BrandMark size={44} />
          </Emblem>
        </View>
        <AppText
          variant={roomy ? 'display' : 'title'}
          role="heading"
          style={!largeText && styles.titleBeside}
        >
          Система ведёт тебя
        </AppText>
      </View>
      <AppText tone="soft">
        Ты ставишь цель. Velmo LAB собирает питание, тренировки, контроль прогресса и снабжение в один
        понятный план.
      </AppText>
      <View style={styles.pills}>
        {CAPABILITIES.map((capability) => (
          <CapabilityPill key={capability.label} {...capability} />
        ))}
      </View>
    </Card>
  );
}

function CapabilityPill({ icon, label }: Capability) {
  // Two to a row for as long as the longest label fits into half of it.
  const flexBasis = 48 + 84 * useTextScale();
  // The basis is 132 at scale 1 and 174 at 1.5. Once two of them and the gap no longer fit, each
  // pill wraps onto a line of its own and grows to fill it.
  return (
    <View style={[styles.pill, { flexBasis }]}>
      <Icon name={icon} size={18} tone="accent" />
      <AppText variant="smallStrong">{label}</AppText>
    </View>
  );
}

/**
 * The logo comes first in the tree, so it stands above the headline when stacked; row-reverse
 * moves it behind the headline when they share a row. A pill's minimum of 40% keeps a third one
 * out of a row, since three would need 120%.
 */
const styles = StyleSheet.create({
  panel: { paddingTop: space.sm },
  sideBySide: { flexDirection: 'row-reverse', alignItems: 'center' },
  stacked: { alignItems: 'flex-start' },
  // Room for the dial; sideways it may use the panel's padding.
  logo: { marginHorizontal: space.xl, marginVertical: space.xxl },
  titleBeside: { flex: 1 },
  pills: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm, marginTop: space.xs },
  pill: {
    flexGrow: 1,
    minWidth: '40%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm,
    paddingHorizontal: space.md,
    paddingVertical: space.sm,
    borderRadius: radius.pill,
    backgroundColor: surfaces.selected,
  },
});
