/*
 * Shows a member's notices, with the photo reports above them and the opened notice over the list.
 * The module's one resource loads the history and ties it to the user it was loaded for. A tap on
 * a card stores the notice with that user id, and closing it loads the history again. Someone who
 * isn't signed in by e-mail gets a null history, which is a successful load and leads to the
 * sign-in prompt instead of a failure.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Announcement } from '@/lib/announcements/announcement';
import { flushReceipts } from '@/lib/announcements/receipts';
import { createResource, type ResourceState } from '@/lib/resource';
import { authHeadersOf, getAuthSession } from '@/lib/session/authSession';
import { AnnouncementDetail } from '@/ui/AnnouncementDetail';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { EmptyState } from '@/ui/EmptyState';
import { goBack } from '@/ui/goBack';
import { List } from '@/ui/List';
import { LoadFailure } from '@/ui/LoadFailure';
import { Loading } from '@/ui/Loading';
import { Notice } from '@/ui/Notice';
import { RefreshFailureLine } from '@/ui/RefreshFailure';
import { Screen } from '@/ui/Screen';
import { space } from '@/ui/theme';
import { useResource } from '@/ui/useResource';
import { failureMessage } from '../failureMessage';
import { AnnouncementHistoryCard } from './AnnouncementHistoryCard';
import { fetchNoticeHistory, HISTORY_FAILURE } from './noticesClient';
import { PhotoNotificationHistory } from './PhotoNotificationHistory';

/** Null while nobody is signed in by e-mail. */
type History = { userId: string; notices: Announcement[] } | null;

/**
 * Three things are needed: a user id, an e-mail in the session and an Authorization header. If one
 * is missing, no history is requested.
 */
const noticeHistory = createResource(async (asker): Promise<History> => {
  const session = await getAuthSession();
  if (!asker.userId || !session?.email || !authHeadersOf(session).Authorization) return null;
  // Not awaited, so the history doesn't wait for the receipts to go out.
  void flushReceipts(asker.userId);
  return { userId: asker.userId, notices: await fetchNoticeHistory(asker) };
});

/**
 * Shared by the notice and the button below it, so both lead to the same place.
 */
const SIGN_IN = { label: 'Войти по email', onPress: () => router.push('/auth/email') };

export function MembershipNotificationsScreen() {
  const { state, reload, refresh } = useResource(noticeHistory);
  // The user id is kept beside the notice so that a notice opened by one member isn't shown once
  // the history belongs to another. With no history userId is empty, which doesn't match an opened
  // notice either.
  const [opened, setOpened] = useState<{ userId: string; notice: Announcement } | null>(null);
  const history = state.kind === 'ready' ? state.value : null;
  const userId = history?.userId ?? '';

  // The cards take "Новое" or "Прочитано" from the loaded notices, so the list is loaded again
  // after one has been open.
  function closeNotice() {
    setOpened(null);
    void reload();
  }

  return (
    <Screen
      title="Уведомления"
      onBack={() => goBack('/(tabs)')}
      scroll={false}
      footer={
        state.kind === 'ready' &&
        !!state.refreshError && (
          <RefreshFailureLine retrying={refresh.refreshing} onRetry={refresh.onRefresh} />
        )
      }
    >
      <List
        data={history?.notices}
        keyExtractor={(notice) => notice.notification_id}
        renderItem={({ item: notice }) => (
          <AnnouncementHistoryCard item={notice} onOpen={() => setOpened({ userId, notice })} />
        )}
        ListHeaderComponent={
          <View style={styles.blocks}>
            <PhotoNotificationHistory />
            <AppText variant="small" tone="muted">
              Сообщения по членству, статусам и решениям Кооператива.
            </AppText>
          </View>
        }
        ListEmptyComponent={<NoNotices state={state} onRetry={reload} />}
        ItemSeparatorComponent={null}
        contentContainerStyle={styles.blocks}
        refresh={refresh}
      />
      <AnnouncementDetail
        item={opened?.userId === userId ? opened.notice : null}
        userId={userId}
        onClose={closeNotice}
      />
    </Screen>
  );
}

/**
 * Stands in for the list while it has no rows, which has four causes: still loading, failed,
 * loaded but empty, and not signed in.
 */
function NoNotices({ state, onRetry }: { state: ResourceState<History>; onRetry: () => void }) {
  if (state.kind === 'loading') return <Loading text="Загрузка уведомлений..." />;
  if (state.kind === 'failed')
    return (
      <LoadFailure
        title={HISTORY_FAILURE}
        text={failureMessage(state.error, HISTORY_FAILURE)}
        onRetry={onRetry}
      />
    );
  // An object here means a signed-in member with no notices; null falls through to the sign-in
  // prompt.
  if (state.value) {
    return (
      <EmptyState
        icon="bell-outline"
        title="Уведомлений пока нет"
        text="Здесь будут отображаться массовые и персональные сообщения для вашего членского профиля."
      />
    );
  }
  return (
    <>
      <Notice
        title="Нужен вход по email"
        text="Уведомления доступны для просмотра, но действия по ним откроются после авторизации."
        action={SIGN_IN}
      />
      <EmptyState
        icon="lock-outline"
        title={HISTORY_FAILURE}
        text="Чтобы открыть уведомления, войдите по email."
      >
        <Button {...SIGN_IN} />
      </EmptyState>
    </>
  );
}

const styles = StyleSheet.create({ blocks: { gap: space.md, paddingTop: space.xs } });
