import { AppText } from '@/ui/AppText';
import { Notice } from '@/ui/Notice';
import { useLasting } from '@/ui/useLasting';
import type { DayCardState } from './createDayCard';

interface DayCardNewsProps extends Omit<DayCardState<unknown>, 'value'> {
  /** The card has nothing else to show. */
  isEmpty: boolean;
  onReload: () => void;
}

/** How the card's last step has ended, and the way to read it anew where that is needed. */
export function DayCardNews({ message, isOutdated, isLoading, isEmpty, onReload }: DayCardNewsProps) {
  const isSlow = useLasting(isEmpty && isLoading);
  const reload = { label: 'Обновить', onPress: onReload };
  if (isOutdated) return <Notice kind="warning" text={message} action={{ ...reload, busy: isLoading }} />;
  if (isSlow) return <Notice kind="busy" text="Загружаем…" action={reload} />;
  return (
    !!message && (
      <AppText variant="small" tone="soft" aria-live="polite">
        {message}
      </AppText>
    )
  );
}
