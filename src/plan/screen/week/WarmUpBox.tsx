/*
 * Fills the card while there are no days to show: seven blank tiles, a spinner and a text about
 * what is being gathered. It has no state or timer and goes away when its parent has cells to
 * draw.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Spinner } from '@/ui/Spinner';
import { lines, radius, space, surfaces } from '@/ui/theme';

/**
 * Both entries have the same two fields, so the box can pick one by key and draw either without a
 * further case.
 */
const TEXTS = {
  family: {
    title: 'Собираю семейный рацион…',
    text: 'Если есть последний снимок недели, покажу его сразу. Свежие данные подтягиваются фоном.',
  },
  personal: { title: 'Собираю неделю…', text: 'Дни появятся сразу после первого ответа плана.' },
};

/** Stands where the days will be. */
export function WarmUpBox({ isFamilyView }: { isFamilyView: boolean }) {
  const { title, text } = TEXTS[isFamilyView ? 'family' : 'personal'];
  // The status region holds the words alone, so a screen reader is told of them politely and the
  // tiles stay out of the announcement. If the view changes between family and personal, the text
  // is swapped in place.
  return (
    <View style={styles.box}>
      <View style={styles.tiles}>
        {Array.from({ length: 7 }, (_, position) => (
          <View key={position} style={styles.tile}>
            <Icon name="calendar-blank-outline" size={16} color={lines.control} />
            <View style={[styles.blank, styles.title]} />
            <View style={[styles.blank, styles.date]} />
          </View>
        ))}
      </View>
      <Spinner />
      <View role="status" aria-live="polite" style={styles.words}>
        <AppText variant="bodyStrong" centered>
          {title}
        </AppText>
        <AppText variant="small" tone="muted" centered>
          {text}
        </AppText>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  box: { gap: space.lg, paddingHorizontal: space.sm, paddingVertical: space.lg },
  tiles: { flexDirection: 'row', gap: space.xs },
  tile: {
    flex: 1,
    alignItems: 'center',
    gap: space.sm,
    paddingVertical: 10,
    borderRadius: space.md,
    backgroundColor: surfaces.control,
  },
  blank: { borderRadius: radius.pill, backgroundColor: lines.track },
  title: { width: 24, height: 10 },
  date: { width: 30, height: 8 },
  words: { gap: space.xs, paddingHorizontal: space.sm },
});
