import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Notice } from '@/ui/Notice';
import { Spinner } from '@/ui/Spinner';
import { useTextScale } from '@/ui/textScale';
import { space } from '@/ui/theme';
import type { ShoppingList } from '../list/createShoppingList';
import type { PendingNotice } from '../list/listState';
import { noticeText } from '../list/noticeText';

/** Comes and goes with every tick, so its room is kept: else the rows would jump under the finger. */
export function SendingLine({ notice }: { notice: PendingNotice | null }) {
  const minHeight = 20 * useTextScale();
  return (
    <View role="status" aria-live="polite" style={[styles.line, { minHeight }]}>
      {notice?.kind === 'sending' && <Spinner size={14} />}
      {notice?.kind === 'noAnswer' && <Icon name="cloud-sync-outline" size={14} tone="accent" />}
      {(notice?.kind === 'sending' || notice?.kind === 'noAnswer') && (
        <AppText variant="meta" tone="soft" style={styles.words}>
          {noticeText(notice).text}
        </AppText>
      )}
    </View>
  );
}

interface WarningsProps {
  list: ShoppingList;
  notice: PendingNotice | null;
  /** Why the list on the screen may be out of date. */
  refreshError: string;
}

export function Warnings({ list, notice, refreshError }: WarningsProps) {
  if (notice?.kind === 'problem') {
    return (
      <Notice
        kind="warning"
        {...noticeText(notice)}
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
        <Notice kind="warning" icon="lock-outline" {...noticeText(notice)} />
      )}
      {!!refreshError && (
        <Notice
          kind="warning"
          title="Не удалось обновить данные"
          text={refreshError}
          action={{ label: 'Обновить', onPress: () => void list.reload() }}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  words: { flex: 1 },
});
