/*
 * Draws three shortcuts in one panel: kitchen, shopping and strength training. QuickRail sets the
 * direction of the panel and its dividers, and RailItem lays out one entry; both read the text
 * size themselves, so they change over together. A press hands the current props to a function of
 * quickLinks, which does the navigating.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon, type IconName } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { lines, space, surfaces, type Tone } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { useShortScreen } from '@/ui/useShortScreen';
import { VmPremiumPanel } from '@/ui/VmPremiumPanel';
import type { PlanTabState } from '../../state/planTabState';
import { openFoodLibrary, openShoppingWeek, openStrength } from './quickLinks';

/**
 * Keyed by the kind of the strength action, so a new kind needs an icon here. Loading and goal
 * share the dumbbell, which keeps the icon from changing when loading ends in a goal.
 */
const STRENGTH_ICONS = {
  loading: 'dumbbell',
  setup: 'arm-flex-outline',
  assessment: 'clipboard-pulse-outline',
  goal: 'dumbbell',
} as const;

interface QuickRailProps extends Pick<
  PlanTabState,
  'profile' | 'familyState' | 'familyWeek' | 'strengthAction'
> {
  plan: PlanTabState['apiPlan'];
}

export function QuickRail({ plan, profile, familyState, familyWeek, strengthAction }: QuickRailProps) {
  const largeText = useLargeText();
  // One element used in both gaps. With large text the items stack and the line lies between them;
  // otherwise they share a row and it stands.
  const divider = <View style={largeText ? styles.lying : styles.standing} />;
  return (
    <VmPremiumPanel variant="rail" contentStyle={!largeText && styles.row}>
      <RailItem
        icon="fridge-outline"
        title="Моя кухня"
        onPress={() => openFoodLibrary(plan, profile, familyWeek)}
      />
      {divider}
      <RailItem
        icon="cart-outline"
        title="Закупка"
        onPress={() => openShoppingWeek(plan, profile, familyState)}
      />
      {divider}
      <RailItem
        icon={STRENGTH_ICONS[strengthAction.kind]}
        title={strengthAction.title}
        tone="accent"
        isReady={strengthAction.ready}
        takesTheRest
        onPress={() => openStrength(strengthAction)}
      />
    </VmPremiumPanel>
  );
}

interface RailItemProps {
  icon: IconName;
  title: string;
  tone?: Tone;
  /**
   * When false the item is disabled, faded and given a muted icon. The default is true, so an item
   * that waits for nothing can leave it out.
   */
  isReady?: boolean;
  /** With the icons beside the titles, a long title needs more than a third. */
  takesTheRest?: boolean;
  onPress: () => void;
}

/**
 * Three layouts: with large text an item is a full line, on a short screen the icon sits beside
 * the title, and otherwise the icon stands above a centered title.
 */
function RailItem({ icon, title, tone = 'soft', isReady = true, takesTheRest, onPress }: RailItemProps) {
  const largeText = useLargeText();
  const shortScreen = useShortScreen();
  // On a short screen an item is as wide as its content, and the one that takes the rest grows
  // into what remains. Elsewhere flex 1 gives equal thirds. Large text uses neither.
  const third = shortScreen ? [styles.low, takesTheRest && styles.rest] : styles.third;
  return (
    <Tappable
      disabled={!isReady}
      style={[styles.item, largeText ? styles.wholeLine : third, !isReady && styles.waiting]}
      pressedStyle={styles.pressed}
      onPress={onPress}
    >
      <Icon name={icon} tone={isReady ? 'accent' : 'muted'} />
      <View style={styles.title}>
        <AppText
          variant={largeText ? 'smallStrong' : 'meta'}
          tone={tone}
          numberOfLines={2}
          centered={!largeText && !shortScreen}
          style={!largeText && styles.tight}
        >
          {title}
        </AppText>
      </View>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  standing: { width: 1, marginVertical: space.md, backgroundColor: lines.soft },
  lying: { height: 1, marginHorizontal: space.lg, backgroundColor: lines.soft },
  item: { alignItems: 'center' },
  third: { flex: 1, paddingHorizontal: space.sm, paddingTop: 10, paddingBottom: space.sm, gap: space.xxs },
  low: { flexDirection: 'row', gap: 6, paddingHorizontal: 10 },
  rest: { flex: 1 },
  wholeLine: {
    flexDirection: 'row',
    justifyContent: 'flex-start',
    gap: space.md,
    paddingHorizontal: space.lg,
    paddingVertical: space.sm,
  },
  // Room for two lines in each, so that the icons stay level when the goal's name arrives.
  title: { flexShrink: 1, minHeight: 30, justifyContent: 'center' },
  tight: { fontWeight: '500', lineHeight: 14 },
  waiting: { opacity: 0.55 },
  pressed: { backgroundColor: surfaces.selected },
});
