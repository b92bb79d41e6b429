import { Notice } from '@/ui/Notice';
import { RefreshFailure, RefreshFailureLine } from '@/ui/RefreshFailure';
import { useShortScreen } from '@/ui/useShortScreen';
import type { ShoppingList } from '../list/createShoppingList';
import type { ListState } from '../list/listState';
import { noticeText } from '../list/noticeText';
import { usePicked } from '../usePicked';

/** Only what asks something of the member: a notice that came with every tick would push the rows about. */
function warningsOf({ notice, list, loadError }: ListState) {
  return {
    notice: notice?.kind === 'problem' || notice?.kind === 'awaitingSignIn' ? notice : null,
    refreshError: list ? loadError : '',
  };
}

export function Warnings({ list }: { list: ShoppingList }) {
  const { notice, refreshError } = usePicked(list, () => warningsOf(list.get()));
  // A shop without a signal is the usual case, and on a small phone the card would leave no product in sight.
  const isShort = useShortScreen();
  const retry = () => void list.reload();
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
      {!!refreshError &&
        (isShort ? (
          <RefreshFailureLine onRetry={retry} />
        ) : (
          <RefreshFailure text={refreshError} onRetry={retry} />
        ))}
    </>
  );
}
