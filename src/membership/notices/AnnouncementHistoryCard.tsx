/*
 * Draws one announcement of the history as a card that opens on a tap. The reading state is worked
 * out from the announcement on each render and supplies both the word and its colour, so the card
 * keeps no state of its own.
 */
import { StyleSheet, View } from 'react-native';
import { type Announcement, titleOf } from '@/lib/announcements/announcement';
import { readMoment } from '@/lib/moments';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Tappable } from '@/ui/Tappable';
import { space } from '@/ui/theme';

/**
 * Confirmation outranks reading: a confirmed notice shows "Подтверждено" even without a read
 * receipt. With neither it is "Новое". The const assertions keep the tones as literals, which
 * AppText's tone needs.
 */
function readingState({ confirmed, receipt_events }: Announcement) {
  if (confirmed) return { word: 'Подтверждено', tone: 'success' } as const;
  return receipt_events.read
    ? ({ word: 'Прочитано', tone: 'muted' } as const)
    : ({ word: 'Новое', tone: 'accent' } as const);
}

export function AnnouncementHistoryCard({ item, onOpen }: { item: Announcement; onOpen: () => void }) {
  const { word, tone } = readingState(item);
  return (
    <Tappable onPress={onOpen}>
      <Card contentStyle={styles.card}>
        <View style={styles.top}>
          <AppText variant="meta" tone="muted">
            {readMoment(item.created_at)?.day}
          </AppText>
          <AppText variant="meta" tone={tone}>
            {word}
          </AppText>
        </View>
        <AppText variant="subheading">{titleOf(item)}</AppText>
        <AppText variant="small" tone="soft" numberOfLines={3}>
          {item.message}
        </AppText>
        <AppText variant="smallStrong" tone="accent">
          Прочитать →
        </AppText>
      </Card>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  card: { gap: 6 },
  top: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', columnGap: space.md },
});
