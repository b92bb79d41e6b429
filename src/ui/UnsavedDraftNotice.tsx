import { alerts } from '@/platform/alerts';
import { Notice } from './Notice';

/** Over a form that has opened with what was typed into it before, as `createTypedForm` keeps it. */
export function UnsavedDraftNotice({ onDiscard }: { onDiscard: () => void }) {
  const ask = () =>
    alerts.show('Сбросить черновик?', 'Всё, что введено и не сохранено, пропадёт.', [
      { text: 'Отмена', style: 'cancel' },
      { text: 'Сбросить', style: 'destructive', onPress: onDiscard },
    ]);
  return <Notice text="Несохранённый черновик" action={{ label: 'Сбросить', onPress: ask }} />;
}
