/*
 * Draws the hero panel in one of four forms chosen by `focus.kind`: a meal, no meals, or a family
 * menu that is being checked or can't be had. The outer component owns the press, the dimming and
 * the least height, and the inner ones only fill the space. The two family forms share one layout.
 * Nothing is kept between renders, so a new `focus` is enough to change the form.
 */
import { StyleSheet, View } from 'react-native';
import { MACRO_LETTERS } from '@/lib/nutrition/macros';
import { AppText } from '@/ui/AppText';
import { Icon, type IconName } from '@/ui/Icon';
import { IconRing } from '@/ui/IconRing';
import { Onward } from '@/ui/Onward';
import { Tappable } from '@/ui/Tappable';
import { useTextScale } from '@/ui/textScale';
import { lines, space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { VmPremiumPanel } from '@/ui/VmPremiumPanel';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import type { FocusMeal, MealInFocus } from './focusMeal';

/** Room for any of the forms, so that the page stays where it is when one replaces another. */
const heightFor = (textScale: number, largeText: boolean) =>
  largeText ? 110 + 110 * textScale : 148 * textScale;
/** "Завтрак" fits beside the calories in the largest type, "Первый приём пищи" does not. */
const SHORT_TITLE_LENGTH = 9;

export function FocusMealPanel({ focus, onPress }: { focus: FocusMeal; onPress: () => void }) {
  // In both of these forms there is no menu to open, so the press is off and the panel dimmed.
  // `none` is not among them and can still be pressed.
  const pending = focus.kind === 'checking' || focus.kind === 'unavailable';
  // A least height, not a fixed one: longer words still stretch the panel. At a text scale of 1
  // without large text it is 148; with large text at a scale of 2 it is 110 + 220 = 330, as only
  // part of that height grows with the type.
  const minHeight = heightFor(useTextScale(), useLargeText());
  return (
    <Tappable disabled={pending} onPress={onPress} style={pending && styles.pending}>
      <VmPremiumPanel variant="hero" contentStyle={[styles.panel, { minHeight }]}>
        {focus.kind === 'meal' && <MealOfTheMoment {...focus} />}
        {focus.kind === 'none' && <NoMeals />}
        {focus.kind === 'checking' && (
          <FamilyPending
            icon="cloud-sync-outline"
            title="Обновляю семейный рацион…"
            text="Проверяю актуальную семейную неделю. Рацион появится автоматически."
          />
        )}
        {focus.kind === 'unavailable' && (
          <FamilyPending
            icon="cloud-alert-outline"
            title="Семейный рацион временно недоступен"
            text={
              focus.error ||
              'Личное меню вместо общего не показывается. Можно продолжить ручной учёт еды ниже.'
            }
          />
        )}
      </VmPremiumPanel>
    </Tappable>
  );
}

/**
 * The title's length picks its size: "Завтрак" has 7 characters and gets the display type, "Первый
 * приём пищи" has 17 and gets the smaller heading, cut after two lines. Calories and macros are
 * each rounded on their own, so 412.6 reads 413, and the shown macros need not add up exactly to
 * the shown calories.
 */
function MealOfTheMoment({ title, nudge, totals }: MealInFocus) {
  // With large text the calories move below the words, and the figure shares a line with its unit.
  // Otherwise they stand at the right, the unit under the figure.
  const largeText = useLargeText();
  return (
    <>
      <View style={largeText ? styles.stack : styles.row}>
        <View style={styles.words}>
          <AppText variant="eyebrow" tone="danger">
            СЕЙЧАС
          </AppText>
          <AppText variant={title.length > SHORT_TITLE_LENGTH ? 'heading' : 'display'} numberOfLines={2}>
            {title}
          </AppText>
          <AppText variant="small" tone="soft">
            {nudge}
          </AppText>
        </View>
        <View style={styles.energy}>
          <View style={largeText ? styles.kcalInLine : styles.kcal}>
            <AppText variant="title" color={vmPremiumTheme.nutrient.calories} style={styles.figure}>
              {Math.round(totals.kcal)}
            </AppText>
            <AppText variant="small" tone="muted">
              ккал
            </AppText>
          </View>
          <Onward />
        </View>
      </View>
      <View style={styles.macros}>
        {MACRO_LETTERS.map(([letter, name]) => (
          <AppText key={name} variant="bodyStrong" style={styles.figure}>
            <AppText color={vmPremiumTheme.nutrient[name]}>{letter}</AppText> {Math.round(totals[name])}
          </AppText>
        ))}
      </View>
    </>
  );
}

/**
 * Sets no height of its own: the panel centres its content, so this short block sits in the middle
 * of the room reserved for the taller forms.
 */
function NoMeals() {
  return (
    <View style={styles.noMeals}>
      <IconRing name="silverware-fork-knife" tone="accentSoft" />
      <AppText variant="small" tone="soft" centered>
        Сегодняшний день пока не удалось построить.
      </AppText>
    </View>
  );
}

/**
 * The title is cut after two lines but the text is not, since for `unavailable` it may be an error
 * message of any length. The caller picks that text with `||`, so an empty message gives way to
 * the standing sentence just as a missing one does.
 */
function FamilyPending({ icon, title, text }: { icon: IconName; title: string; text: string }) {
  return (
    <View style={styles.pendingWords}>
      <View style={styles.pendingLabel}>
        <AppText variant="eyebrow" tone="accent" style={styles.words}>
          ПИТАНИЕ ГРУППЫ
        </AppText>
        <Icon name={icon} size={24} tone="accent" />
      </View>
      <AppText variant="subheading" numberOfLines={2}>
        {title}
      </AppText>
      <AppText variant="small" tone="soft">
        {text}
      </AppText>
    </View>
  );
}

/**
 * `words` grows in both places that use it: beside the calories it pushes them to the right edge,
 * and in `pendingLabel` it does the same to the icon. `tabular-nums` gives the digits one width,
 * so a figure doesn't jitter as it changes. `macros` may wrap when the type is large.
 */
const styles = StyleSheet.create({
  pending: { opacity: 0.78 },
  panel: { justifyContent: 'center', gap: space.sm, paddingHorizontal: space.lg, paddingVertical: space.md },
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: space.md },
  stack: { gap: space.sm },
  words: { flexGrow: 1, flexShrink: 1 },
  noMeals: { alignItems: 'center', gap: space.md },
  pendingWords: { gap: space.xs },
  pendingLabel: { flexDirection: 'row', alignItems: 'center', gap: space.md },
  energy: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: space.xs },
  kcal: { alignItems: 'flex-end' },
  kcalInLine: { flexDirection: 'row', alignItems: 'baseline', gap: space.sm },
  figure: { fontVariant: ['tabular-nums'] },
  macros: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    columnGap: space.xl,
    paddingTop: space.sm,
    borderTopWidth: 1,
    borderTopColor: lines.soft,
  },
});
