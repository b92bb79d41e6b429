import { useSyncExternalStore } from 'react';
import { Notice } from '@/ui/Notice';
import { formatYmdShort } from '../journal/journalFormats';
import type { Checkins } from './createCheckins';

/** Also for a day that has left the calendar since: its form can't be opened any more. */
export function UnsentResults({ checkins }: { checkins: Checkins }) {
  const { unsent, saving } = useSyncExternalStore(checkins.forms.subscribe, checkins.forms.get);
  return Object.entries(unsent).map(([ymd, { key, isOnPhone }]) => (
    <Notice
      key={ymd}
      kind="warning"
      icon="cloud-alert-outline"
      title="Результат не отправлен"
      text={`${formatYmdShort(ymd)} · ${isOnPhone ? 'ждёт на телефоне' : 'не сохранён и на телефоне. Не закрывай экран.'}`}
      action={{ label: 'Отправить', busy: saving.includes(key), onPress: () => void checkins.resend(ymd) }}
    />
  ));
}
