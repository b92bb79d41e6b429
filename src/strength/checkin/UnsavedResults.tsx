import { useSyncExternalStore } from 'react';
import { Notice } from '@/ui/Notice';
import { formatYmdShort } from '../journal/journalFormats';
import { checkinObjection, type CheckinTarget } from './checkinDraft';
import type { Checkins } from './createCheckins';
import type { UnsavedCheckin } from './unsavedCheckins';

interface UnsavedResultsProps {
  checkins: Checkins;
  targetOf: (unsaved: UnsavedCheckin) => CheckinTarget;
  /** The key of the form that the calendar opens for today. */
  todaysKey: string | undefined;
  onOpen: (target: CheckinTarget) => void;
}

/** What hasn't been sent, and what was left half filled before today, or for another exercise than today's. */
export function UnsavedResults({ checkins, targetOf, todaysKey, onOpen }: UnsavedResultsProps) {
  const { unsaved, saving } = useSyncExternalStore(checkins.forms.subscribe, checkins.forms.get);
  return Object.entries(unsaved).map(([key, form]) => {
    if (!form) return null;
    const target = targetOf(form);
    const isAtHand = key === todaysKey || form.about.day_ymd > target.today;
    if (!form.isSubmitted && isAtHand) return null;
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
