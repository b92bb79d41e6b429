import { useRef, useState, useSyncExternalStore } from 'react';
import type { ScrollView } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { ProfileSidePanel } from '@/ui/ProfileSidePanel';
import { UnsavedDraftNotice } from '@/ui/UnsavedDraftNotice';
import { useLargeText } from '@/ui/useLargeText';
import { useLeaveOvernight } from '@/ui/useLeaveOvernight';
import { isWorkStrengthDay } from '../calendar/strengthFocus';
import type { CheckinTarget, StrengthCheckinDraft } from '../checkin/checkinDraft';
import { type Checkins, formOf, keyOf } from '../checkin/createCheckins';
import { TrainedChoice } from './CheckinForm';
import { StrengthDayDetails } from './StrengthDayDetails';
import { getStrengthRestMeta } from './strengthRest';
import { useRestTimer } from './useRestTimer';

const KEYBOARD_RISES_MS = 260;

interface StrengthDayPanelProps {
  target: CheckinTarget;
  checkins: Checkins;
  open: boolean;
  onClose: () => void;
}

/** Holds the day's rest timer, also while it is closed: give it the day's check-in key as its `key`. */
export function StrengthDayPanel({ target, checkins, open, onClose }: StrengthDayPanelProps) {
  const forms = useSyncExternalStore(checkins.forms.subscribe, checkins.forms.get);
  const history = useSyncExternalStore(checkins.history.subscribe, checkins.history.get);
  const largeText = useLargeText();
  const scroll = useRef<ScrollView>(null);
  const { day } = target;
  const rest = getStrengthRestMeta(day);
  const timer = useRestTimer(rest.seconds);
  const isWork = isWorkStrengthDay(day.strength);
  useLeaveOvernight(day.ymd, onClose);
  const key = keyOf(target);
  const draft = formOf(target, forms, history);
  const unsaved = forms.unsaved[key];
  // The notice over a form found half filled would only push down the one being typed.
  const [found] = useState(unsaved?.opened);
  const isFound = !!found && unsaved?.opened === found;
  const change = (changes: Partial<StrengthCheckinDraft>) => checkins.patchCheckin(target, changes);
  const choice = <TrainedChoice draft={draft} onChange={change} />;

  const footer = isWork && (
    <>
      {unsaved?.isOverOther ? (
        <AppText variant="meta" tone="warning" centered>
          День уже записан{!largeText && '. Сохранится только то, что ты меняешь здесь.'}
        </AppText>
      ) : (
        unsaved?.isSubmitted && (
          <AppText variant="meta" tone="warning" centered>
            Результат не отправлен{!largeText && !unsaved.isInMemoryOnly && ' · ждёт на телефоне'}
          </AppText>
        )
      )}
      {!largeText && choice}
      <Button
        variant={draft.saved ? 'success' : 'primary'}
        label={draft.saved ? 'Сохранено' : 'Сохранить результат'}
        busy={forms.saving.includes(key)}
        onPress={() => void checkins.submitCheckin(target)}
      />
    </>
  );

  return (
    <ProfileSidePanel
      open={open}
      title="Тренировка"
      eyebrow="СИЛОВАЯ ЦЕЛЬ"
      onClose={onClose}
      scrollRef={scroll}
      footer={footer}
    >
      {(isFound || unsaved?.isOverOther) && <UnsavedDraftNotice onDiscard={() => checkins.discard(target)} />}
      <StrengthDayDetails
        draft={draft}
        target={target}
        restLabel={rest.label}
        timer={timer}
        onChange={change}
        onSetChange={(position, changes) => checkins.patchSetResult(target, position, changes)}
        onCommentFocus={() => setTimeout(() => scroll.current?.scrollToEnd(), KEYBOARD_RISES_MS)}
      />
      {isWork && largeText && choice}
    </ProfileSidePanel>
  );
}
