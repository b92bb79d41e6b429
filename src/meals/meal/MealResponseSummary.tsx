/*
 * Sums up the meal's response in one row, which opens into the verdict and the full
 * FoodResponsePanel. What is drawn depends on two props: the response itself and, while there is
 * none, whether it is still awaited. The open flag lives here, so it lasts as long as the
 * component stays mounted.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Divider } from '@/ui/Divider';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { radius, space, surfaces, TOUCH_SIZE } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { Chevron } from './Chevron';
import type { FoodResponse } from './foodResponse';
import { FoodResponsePanel } from './FoodResponsePanel';
import { Note } from './Note';

/** While the response is awaited its row keeps the room, so that the cards below don't move when it comes. */
export function MealResponseSummary({
  response,
  isAwaited,
}: {
  /**
   * Null both while it is awaited and when none came; isAwaited tells the two apart.
   */
  response: FoodResponse | null;
  isAwaited: boolean;
}) {
  const [open, setOpen] = useState(false);
  const largeText = useLargeText();
  // Nothing is coming, so no room is kept. This has to follow the hooks, which must run on every
  // render.
  if (!response && !isAwaited) return null;
  if (!response) return <View style={styles.room} />;

  const { label, color, indexText, mainCause, nextAction, reasons } = response;
  // An empty main cause falls back to the first reason, and without reasons to a general phrase.
  // The same words serve the row and its spoken label, where they aren't cut to one line.
  const cause = `${label} · ${mainCause || (reasons[0] ?? 'связка продуктов')}`;
  // Drawn in one of two places: at the row's end, or under the words when the text is large.
  const index = (
    <AppText variant="bodyStrong" color={color}>
      {indexText}
    </AppText>
  );
  // The verdict needs a main cause; without one, its advice is left out too and the row opens
  // straight into the panel.
  return (
    <>
      <Divider />
      <Tappable
        aria-label={`Отклик приёма: ${indexText}, ${cause}`}
        aria-expanded={open}
        style={styles.row}
        onPress={() => setOpen(!open)}
      >
        {!largeText && <Icon name="chart-timeline-variant" color={color} />}
        <View style={styles.words}>
          <AppText variant="smallStrong">Отклик приёма</AppText>
          <AppText variant="meta" tone="muted" numberOfLines={1}>
            {cause}
          </AppText>
          {largeText && index}
        </View>
        {!largeText && index}
        <Chevron open={open} />
      </Tappable>
      {open && !!mainCause && (
        <View style={styles.verdict}>
          <Note title="Главный вывод" text={mainCause} />
          <Note title="Что сделать" text={nextAction} />
        </View>
      )}
      {open && <FoodResponsePanel response={response} scope="meal" />}
    </>
  );
}

/**
 * The room's height has to follow that of the divider and row it stands in for, or the cards below
 * would jump when the response arrives.
 */
const styles = StyleSheet.create({
  room: { height: TOUCH_SIZE + 1, borderRadius: radius.control, backgroundColor: surfaces.control },
  row: { flexDirection: 'row', alignItems: 'center', gap: space.sm, marginVertical: -space.md / 2 },
  words: { flex: 1 },
  verdict: {
    gap: space.md,
    padding: space.md,
    borderRadius: radius.control,
    backgroundColor: surfaces.control,
  },
});
