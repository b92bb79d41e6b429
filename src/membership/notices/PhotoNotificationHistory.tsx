/*
 * Shows the photo reports of a coach's wards, one page of notices at a time. The offset and the
 * app's foreground state decide which resource is in use: a change of either makes a new one,
 * which useResource then loads. In the background that resource yields an empty page, and on
 * return the same offset is fetched again. Errors and empty pages share one line of text under the
 * title.
 */
import { router } from 'expo-router';
import { useMemo, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { createResource } from '@/lib/resource';
import { appState } from '@/platform/appState';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { ListRow } from '@/ui/ListRow';
import { space } from '@/ui/theme';
import { useResource } from '@/ui/useResource';
import { failureMessage } from '../failureMessage';
import { formatMoment } from '../formatMoment';
import { fetchPhotoNotices, PAGE_SIZE, PHOTO_FAILURE } from './noticesClient';

/**
 * Stands for a page with nothing to show: in the background, signed out, loading or failed.
 */
const NO_PAGE = { items: [], hasMore: false };

export function PhotoNotificationHistory() {
  // Moves in steps of PAGE_SIZE: 0, 50, 100. The button for newer notices appears only above 0, so
  // it can't go negative.
  const [offset, setOffset] = useState(0);
  // The wards' names don't stay on the screen while the app is in the background.
  const isActive = useSyncExternalStore(appState.subscribe, appState.isActive);
  // Memoised because a resource made anew on each render would lose what it had loaded.
  const page = useMemo(
    () =>
      createResource(async (asker) =>
        isActive && asker.userId ? fetchPhotoNotices(offset, asker) : NO_PAGE,
      ),
    [offset, isActive],
  );
  const { state, refresh } = useResource(page);
  // A failed refresh counts like a failed load: the older items are hidden and the error takes
  // their place. hasMore turns false with them, so only the way back to newer pages and the
  // refresh button remain.
  const error = (state.kind === 'failed' && state.error) || (state.kind === 'ready' && state.refreshError);
  const { items, hasMore } = state.kind === 'ready' && !error ? state.value : NO_PAGE;
  // Speaks of this page only, since older pages may still hold photo reports.
  const emptyText = state.kind === 'loading' ? 'Загружаем…' : 'На этой странице новых фотоотчётов нет.';

  return (
    <Card title="Фотоотчёты подопечных" contentStyle={styles.card}>
      {items.map(({ id, title, createdAt, wardId }) => (
        <ListRow
          key={id}
          title={title}
          subtitle={formatMoment(createdAt, 'ru-RU')}
          onPress={
            wardId
              ? () =>
                  router.push({ pathname: '/(tabs)/more/coaching-photo-report', params: { ward: wardId } })
              : undefined
          }
        >
          {!!wardId && (
            <AppText variant="smallStrong" tone="accent">
              Открыть фотоотчёты
            </AppText>
          )}
        </ListRow>
      ))}
      {items.length === 0 && (
        <AppText variant="small" tone={error ? 'warning' : 'muted'}>
          {error ? failureMessage(error, PHOTO_FAILURE) : emptyText}
        </AppText>
      )}
      <View style={styles.actions}>
        {offset > 0 && (
          <Button
            variant="quiet"
            compact
            label="Новые уведомления"
            onPress={() => setOffset(offset - PAGE_SIZE)}
          />
        )}
        {hasMore && (
          <Button
            variant="quiet"
            compact
            label="Предыдущие уведомления"
            onPress={() => setOffset(offset + PAGE_SIZE)}
          />
        )}
        <Button
          variant="quiet"
          compact
          icon="refresh"
          label="Обновить"
          busy={refresh.refreshing}
          onPress={refresh.onRefresh}
        />
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { gap: space.xs, paddingBottom: space.xs },
  // The buttons' words line up with the text above them.
  actions: { flexDirection: 'row', flexWrap: 'wrap', marginHorizontal: -space.lg },
});
