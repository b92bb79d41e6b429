import { alerts } from '@/platform/alerts';
import { Notice } from './Notice';

interface UnsavedDraftNoticeProps {
  text?: string;
  onDiscard: () => void;
}

/** Over a form that has opened with what was typed into it before, as `createTypedForm` keeps it. */
export function UnsavedDraftNotice({ text = 'Несохранённый черновик', onDiscard }: UnsavedDraftNoticeProps) {
  const ask = () =>
    alerts.show('Сбросить черновик?', 'Всё, что введено и не сохранено, пропадёт.', [
      { text: 'Отмена', style: 'cancel' },
      { text: 'Сбросить', style: 'destructive', onPress: onDiscard },
    ]);
  return <Notice text={text} action={{ label: 'Сбросить', onPress: ask }} />;
}
