import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Notice } from '@/ui/Notice';
import { RefreshFailureLine } from '@/ui/RefreshFailure';
import { Spinner } from '@/ui/Spinner';
import { lines, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { useLasting } from '@/ui/useLasting';
import type { ShoppingList } from '../list/createShoppingList';
import type { PendingNotice } from '../list/listState';
import { noticeText } from '../list/noticeText';
import { usePicked } from '../usePicked';

/**
 * How the list and its ticks are getting on, the most urgent thing only. It lies over the list's lower end, so it is in
 * sight wherever the list is scrolled to, and comes and goes without moving a row.
 */
export function ListStatus({ list }: { list: ShoppingList }) {
  const notice = usePicked(list, () => list.get().notice);
  const refreshError = usePicked(list, () => (list.get().list ? list.get().loadError : ''));
  const isLasting = useLasting(notice !== null);
  const largeText = useLargeText();
  const sending = notice && isLasting ? noticeText(notice).text : '';

  if (notice?.kind === 'problem' || notice?.kind === 'awaitingSignIn') {
    return (
      <View style={styles.bar}>
        <HeldChanges list={list} notice={notice} />
      </View>
    );
  }
  if (refreshError) {
    return (
      <View style={styles.bar}>
        <RefreshFailureLine detail={sending || refreshError} onRetry={() => void list.reload()} />
      </View>
    );
  }
  const mark =
    notice?.kind === 'sending' ? (
      <Spinner size={14} />
    ) : (
      <Icon name="cloud-sync-outline" size={14} tone="warning" />
    );
  return (
    <View role="status" aria-live="polite">
      {!!sending && (
        <View style={[styles.bar, styles.line]}>
          {!largeText && mark}
          <AppText variant="meta" tone="soft" centered style={styles.words}>
            {sending}
          </AppText>
        </View>
      )}
    </View>
  );
}

function HeldChanges({ list, notice }: { list: ShoppingList; notice: PendingNotice }) {
  const { title, text } = noticeText(notice);
  // In large letters the explanation would cover the whole list.
  const words = useLargeText() ? { text: title } : { title, text };
  if (notice.kind !== 'problem') return <Notice kind="warning" icon="lock-outline" {...words} />;
  return (
    <Notice
      kind="warning"
      {...words}
      action={{ label: 'Отменить', onPress: () => void list.cancelProblems() }}
      secondAction={{
        label: notice.hasFamilyProblem ? 'Обновить' : 'Повторить',
        onPress: () => void list.retryProblems(),
      }}
    />
  );
}

const styles = StyleSheet.create({
  bar: {
    paddingHorizontal: space.sm,
    paddingVertical: 6,
    borderTopWidth: 1,
    borderTopColor: lines.soft,
    backgroundColor: surfaces.screen,
  },
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 6 },
  words: { flexShrink: 1 },
});
