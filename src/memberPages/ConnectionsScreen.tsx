/*
 * Shows a menu of two rows that lead to the member's history and to deliveries. The rows
 * themselves are fixed; only the note on the history row depends on the summary that is requested.
 * `MemberRowsScreen` gets the resource and draws a card for each row, and a press pushes the row's
 * `id` as a route.
 */
import { router } from 'expo-router';
import { StyleSheet } from 'react-native';
import { requestJson } from '@/lib/api/requestJson';
import { readWholeNumber } from '@/lib/read';
import { createResource } from '@/lib/resource';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import type { IconName } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { space } from '@/ui/theme';
import { MemberRowsScreen } from './MemberRowsScreen';
import { recordsRequest } from './memberRows';

/**
 * The `id` is both the row's identity and its route, so it is typed as the exact paths.
 */
interface Connection {
  /** Where it leads. */
  id: '/more/history' | '/more/delivery';
  title: string;
  subtitle: string;
  icon: IconName;
  /**
   * The accented line under the row; it is not a prop of `ListRow` but its child.
   */
  note: string;
}

const connections = createResource(async (asker): Promise<Connection[]> => {
  const summary = await requestJson('/connections/summary', await recordsRequest(asker));
  // A count that can't be read is treated as 0, which gives the note for an empty history.
  const eventCount = readWholeNumber(summary.history_events_count) ?? 0;
  return [
    {
      id: '/more/history',
      title: 'История участия',
      subtitle: 'Подключения, взносы, выдачи и списания',
      icon: 'history',
      note: eventCount > 0 ? `Событий: ${eventCount}` : 'История пока пуста',
    },
    {
      id: '/more/delivery',
      title: 'Доставка',
      subtitle: 'Треки, статусы и движение отправлений',
      icon: 'truck-delivery-outline',
      note: 'Отдельный раздел по логистике',
    },
  ];
});

export function ConnectionsScreen() {
  // `id` and `note` are taken out first, so that only the title, subtitle and icon are spread into
  // `ListRow`.
  return (
    <MemberRowsScreen
      title="Мои подключения"
      subtitle="История участия и доставка"
      rows={connections}
      loading="Загружаем данные..."
      failure="Не удалось загрузить раздел"
      card={({ id, note, ...row }) => (
        <Card contentStyle={styles.card}>
          <ListRow {...row} onPress={() => router.push(id)}>
            <AppText variant="smallStrong" tone="accent">
              {note}
            </AppText>
          </ListRow>
        </Card>
      )}
    />
  );
}

// The row has a padding of its own.
const styles = StyleSheet.create({ card: { paddingVertical: space.xs } });
