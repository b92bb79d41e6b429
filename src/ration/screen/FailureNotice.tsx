import { router } from 'expo-router';
import { Notice } from '@/ui/Notice';
import { useLargeText } from '@/ui/useLargeText';
import type { Failure } from '../builder/rationState';

interface FailureNoticeProps {
  failure: Failure;
  isCoached: boolean;
  onReload: () => void;
}

/** With large text the plain words alone: it stands in a footer, and must leave the meal some room. */
export function FailureNotice({ failure, isCoached, onReload }: FailureNoticeProps) {
  const { of, title, text, waitingDay: ymd } = failure;
  const largeText = useLargeText();
  const words = largeText && title ? { text: title } : { title, text };
  // A coached diary takes no further change before it has been read again, and its messages say so.
  const label = of === 'load' ? 'Повторить' : isCoached && 'Обновить';
  const reload = label ? { label, onPress: onReload } : undefined;
  const openWaiting = ymd && {
    label: 'Открыть этот день',
    onPress: () => router.push({ pathname: '/coached-ration', params: { ymd } }),
  };
  return <Notice kind="error" {...words} action={openWaiting || reload} />;
}
