import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Notice } from '@/ui/Notice';
import { RefreshFailure } from '@/ui/RefreshFailure';
import { Spinner } from '@/ui/Spinner';
import { space } from '@/ui/theme';
import { useLasting } from '@/ui/useLasting';
import type { ShoppingList } from '../list/createShoppingList';
import { noticeText } from '../list/noticeText';
import { usePicked } from '../usePicked';

/** How the list and its ticks are getting on. */
export function ListStatus({ list }: { list: ShoppingList }) {
  const notice = usePicked(list, () => list.get().notice);
  const refreshError = usePicked(list, () => (list.get().list ? list.get().loadError : ''));
  const isLasting = useLasting(notice !== null);
  const { title, text } = notice ? noticeText(notice) : { title: '', text: '' };

  if (notice?.kind === 'problem') {
    return (
      <Notice
        kind="warning"
        title={title}
        text={text}
        action={{
          label: notice.hasFamilyProblem ? 'Обновить' : 'Повторить',
          onPress: () => void list.retryProblems(),
        }}
        secondAction={{ label: 'Отменить', onPress: () => void list.cancelProblems() }}
      />
    );
  }
  return (
    <>
      {notice?.kind === 'awaitingSignIn' && (
        <Notice kind="warning" icon="lock-outline" title={title} text={text} />
      )}
      {/* Most ticks arrive in a blink, and the rows move when this comes and goes. */}
      {notice && !title && isLasting && (
        <View role="status" aria-live="polite" style={styles.line}>
          {notice.kind === 'sending' ? (
            <Spinner size={14} />
          ) : (
            <Icon name="cloud-sync-outline" size={14} tone="warning" />
          )}
          <AppText variant="meta" tone="soft" style={styles.words}>
            {text}
          </AppText>
        </View>
      )}
      {!!refreshError && <RefreshFailure text={refreshError} onRetry={() => void list.reload()} />}
    </>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: space.sm, paddingHorizontal: space.xs },
  words: { flexShrink: 1 },
});
