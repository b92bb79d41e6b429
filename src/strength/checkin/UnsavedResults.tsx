import { useSyncExternalStore } from 'react';
import { Notice } from '@/ui/Notice';
import { formatYmdShort } from '../journal/journalFormats';
import { checkinObjection, type CheckinTarget } from './checkinDraft';
import type { Checkins } from './createCheckins';
import type { UnsavedCheckin } from './unsavedCheckins';

interface UnsavedResultsProps {
  checkins: Checkins;
  targetOf: (unsaved: UnsavedCheckin) => CheckinTarget;
  onOpen: (target: CheckinTarget) => void;
}

/** What hasn't been sent, and what was left half filled before today: its day may have left the calendar since. */
export function UnsavedResults({ checkins, targetOf, onOpen }: UnsavedResultsProps) {
  const { unsaved, saving } = useSyncExternalStore(checkins.forms.subscribe, checkins.forms.get);
  return Object.entries(unsaved).map(([key, form]) => {
    const target = form && targetOf(form);
    if (!target || (!form.isSubmitted && form.about.day_ymd >= target.today)) return null;
    // What the member should see first isn't sent from here.
    const canSend = form.isSubmitted && !form.isOverOther && !checkinObjection(form.draft, target);
    const place = form.isInMemoryOnly ? 'не сохранён и на телефоне. Не закрывай экран.' : 'ждёт на телефоне';
    return (
      <Notice
        key={key}
        kind="warning"
        icon="cloud-alert-outline"
        title={form.isSubmitted ? 'Результат не отправлен' : 'Результат не сохранён'}
        text={`${formatYmdShort(form.about.day_ymd)} · ${place}`}
        action={
          canSend
            ? {
                label: 'Отправить',
                busy: saving.includes(key),
                onPress: () => void checkins.submitCheckin(target),
              }
            : { label: 'Открыть', onPress: () => onOpen(target) }
        }
      />
    );
  });
}
