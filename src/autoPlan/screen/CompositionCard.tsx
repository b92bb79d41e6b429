/*
 * Shows the foods of one meal with their count and totals, and below them the buttons to add a
 * product or build a dish. It keeps no data of its own: rows and buttons call the actions or the
 * callback from the screen, and the result comes back as new props. Only the fade of the rows is
 * run here.
 */
import { router } from 'expo-router';
import { Animated, StyleSheet, View } from 'react-native';
import type { Macros } from '@/lib/nutrition/per100';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { FigureLine } from '@/ui/FigureLine';
import { Notice } from '@/ui/Notice';
import { space } from '@/ui/theme';
import { VmPremiumPanel } from '@/ui/VmPremiumPanel';
import type { DraftItems } from '../draft/draftItem';
import type { EditorActions } from '../state/editorState';
import { ItemRow } from './ItemRow';
import { macroLine } from './itemTexts';
import { useEaseIn } from './useEaseIn';

const MEAL_SWITCH_MS = 190;

interface CompositionCardProps {
  /**
   * Only starts the fade; the foods themselves come in the items.
   */
  slot: string;
  /**
   * Includes removed foods, which keep their row so that they can be restored. With two foods and
   * one of them removed, there are two rows but the active count is 1.
   */
  items: DraftItems;
  activeCount: number;
  totals: Macros;
  /**
   * False means the meal is locked, which changes the icons and the rows' controls. Saving is a
   * passing state and merely disables buttons.
   */
  editable: boolean;
  saving: boolean;
  dishNoticeShown: boolean;
  onBuildDish: () => void;
  actions: EditorActions;
}

const openRecipesLibrary = () => router.push({ pathname: '/plan/food-library', params: { tab: 'recipes' } });

export function CompositionCard(props: CompositionCardProps) {
  const { slot, items, activeCount, totals, editable, saving, dishNoticeShown, onBuildDish, actions } = props;
  // Tied to the meal and not to the items, so the list fades in on a change of meal, while an edit
  // within the meal leaves this fade alone.
  const opacity = useEaseIn(slot, MEAL_SWITCH_MS);

  // Adding is blocked during a save because it would change the meal being saved. The dish button
  // only brings up the notice, so a save does not block it; a locked meal blocks both.
  return (
    <VmPremiumPanel contentStyle={styles.card}>
      <View style={styles.header}>
        <View style={styles.titles}>
          <AppText variant="subheading" role="heading" aria-level={2}>
            Состав приёма
          </AppText>
          <AppText variant="smallStrong" tone="accent">{`${activeCount} поз.`}</AppText>
        </View>
        <FigureLine>{macroLine(totals)}</FigureLine>
      </View>

      <Animated.View role="list" style={[styles.rows, { opacity }]}>
        {/* By place: a reload gives the same foods other ids, and their rows should not be built anew. */}
        {items.map((item, place) => (
          <ItemRow key={place} item={item} editable={editable} saving={saving} actions={actions} />
        ))}
      </Animated.View>

      <View style={styles.footer}>
        <Button
          variant="secondary"
          compact
          icon={editable ? 'plus' : 'lock-outline'}
          label="Добавить продукт"
          disabled={!editable || saving}
          onPress={actions.openAddSheet}
          style={styles.button}
        />
        <Button
          variant="secondary"
          compact
          icon={editable ? 'pot-steam-outline' : 'lock-outline'}
          label="Блюдо"
          disabled={!editable}
          onPress={onBuildDish}
          style={styles.button}
        />
      </View>
      {dishNoticeShown && (
        <Notice
          icon="pot-steam-outline"
          text="Из этого набора я пока не могу собрать блюдо."
          action={{ label: 'Добавьте рецепт', onPress: openRecipesLibrary }}
        />
      )}
    </VmPremiumPanel>
  );
}

/**
 * The count drops below the heading, and the second button below the first, when large text leaves
 * no room for them side by side.
 */
const styles = StyleSheet.create({
  card: { gap: space.sm, padding: space.sm },
  header: { paddingHorizontal: space.md, paddingTop: space.xs },
  titles: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    columnGap: space.md,
  },
  rows: { gap: space.xs },
  footer: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  button: { flexGrow: 1, paddingHorizontal: space.md },
});
