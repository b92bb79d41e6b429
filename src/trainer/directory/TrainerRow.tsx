/*
 * Draws one trainer in the list as a single pressable panel with photo, name, rating and a
 * shortened bio. The press goes to the parent, which answers with isOpening for the row whose page
 * is loading and with disabled for rows that can't be pressed. The visible rating and the spoken
 * label share ratingText, so they can't drift apart.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Spinner } from '@/ui/Spinner';
import { Tappable } from '@/ui/Tappable';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { useLasting } from '@/ui/useLasting';
import { VmPremiumPanel } from '@/ui/VmPremiumPanel';
import { DirectoryPhoto } from './DirectoryPhoto';
import type { DirectoryTrainerCard } from './directoryRecords';

interface TrainerRowProps {
  owner: string;
  trainer: DirectoryTrainerCard;
  disabled: boolean;
  /** Its page is on its way. */
  isOpening: boolean;
  onPress: () => void;
}

export function TrainerRow({ owner, trainer, disabled, isOpening, onPress }: TrainerRowProps) {
  // The bio is cut to three lines here, which keeps the rows of the list short.
  const { display_name, avatar_id, rating, review_count, bio } = trainer;
  const largeText = useLargeText();
  // The spinner follows isSlow and not isOpening itself, so a page that comes quickly doesn't make
  // it flash.
  const isSlow = useLasting(isOpening);
  // One label covers the whole row, so a screen reader hears the name, rating and purpose as one
  // button. The star stands only in the visible text.
  return (
    <Tappable
      aria-label={`${display_name}. ${ratingText(trainer)}. Отзывы и результаты`}
      disabled={disabled}
      onPress={onPress}
      style={styles.area}
    >
      <VmPremiumPanel contentStyle={styles.card}>
        <View style={[styles.head, largeText && styles.stacked]}>
          <DirectoryPhoto owner={owner} id={avatar_id} />
          <View style={!largeText && styles.words}>
            <AppText variant="subheading">{display_name}</AppText>
            <AppText variant="small" tone={rating === null ? 'muted' : 'accent'}>
              {`★ ${ratingText({ rating, review_count })}`}
            </AppText>
          </View>
        </View>
        {!!bio && (
          <AppText variant="small" tone="soft" numberOfLines={3}>
            {bio}
          </AppText>
        )}
        <View style={styles.onward}>
          <AppText variant="smallStrong" tone="accent">
            Отзывы и результаты ↗
          </AppText>
          {isSlow && <Spinner size={16} />}
        </View>
      </VmPremiumPanel>
    </Tappable>
  );
}

/**
 * Null means no rating yet and is kept apart from a number, since toFixed would fail on it. A
 * rating of 4.56 with 12 reviews gives "4.6 · 12 отзывов", and null with 0 gives "Пока без оценок
 * · 0 отзывов".
 */
const ratingText = ({ rating, review_count }: Pick<DirectoryTrainerCard, 'rating' | 'review_count'>) =>
  `${rating === null ? 'Пока без оценок' : rating.toFixed(1)} · ${review_count} отзывов`;

/**
 * In the head, words takes the width left beside the photo; with large text the head becomes a
 * column and words is dropped.
 */
const styles = StyleSheet.create({
  // While others load, a dimmed list would flash.
  area: { opacity: 1 },
  card: { gap: space.sm, padding: space.md },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.md },
  stacked: { flexDirection: 'column', alignItems: 'flex-start' },
  words: { flex: 1 },
  onward: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
});
