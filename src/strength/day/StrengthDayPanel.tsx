/*
 * Joins one day's form to the shared store of check-ins. It subscribes to the store, picks the
 * draft of its target, and sends edits and the save back through the methods of checkins, so the
 * draft shown changes only when the store does. The rest timer is created here and handed down.
 */
import { useRef, useSyncExternalStore } from 'react';
import type { ScrollView } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { ProfileSidePanel } from '@/ui/ProfileSidePanel';
import { useLargeText } from '@/ui/useLargeText';
import { isWorkStrengthDay } from '../calendar/strengthFocus';
import { buildInitialCheckin, type CheckinTarget, type StrengthCheckinDraft } from '../checkin/checkinDraft';
import { type Checkins, keyOf } from '../checkin/createCheckins';
import { TrainedChoice } from './CheckinForm';
import { StrengthDayDetails } from './StrengthDayDetails';
import { getStrengthRestMeta } from './strengthRest';
import { useRestTimer } from './useRestTimer';

/**
 * Milliseconds to wait before scrolling to the comment, since a scroll made before the keyboard
 * has taken its room would stop short.
 */
const KEYBOARD_RISES_MS = 260;

interface StrengthDayPanelProps {
  target: CheckinTarget;
  checkins: Checkins;
  open: boolean;
  onClose: () => void;
}

/** Holds the day's rest timer, also while it is closed: give it the day's check-in key as its `key`. */
export function StrengthDayPanel({ target, checkins, open, onClose }: StrengthDayPanelProps) {
  // React compares the results of get by identity, so it has to return the same object until
  // something changes.
  const { drafts, saving, unsent } = useSyncExternalStore(checkins.forms.subscribe, checkins.forms.get);
  const largeText = useLargeText();
  const scroll = useRef<ScrollView>(null);
  const { day } = target;
  const rest = getStrengthRestMeta(day);
  // The countdown is created once, on mount; without a new key another day would inherit it.
  const timer = useRestTimer(rest.seconds);
  const isWork = isWorkStrengthDay(day.strength);
  // Until the store holds a draft for this target, one built from the plan is shown.
  const draft = drafts[keyOf(target)] ?? buildInitialCheckin(day.strength);
  const change = (changes: Partial<StrengthCheckinDraft>) => checkins.patchCheckin(target, changes);
  // Stands in the footer, or with large text at the end of the scrolled content, which keeps the
  // footer low.
  const choice = <TrainedChoice draft={draft} onChange={change} />;

  const footer = isWork && (
    <>
      {day.ymd in unsent && (
        <AppText variant="meta" tone="warning" centered>
          Результат не отправлен{!largeText && unsent[day.ymd]?.isOnPhone && ' · ждёт на телефоне'}
        </AppText>
      )}
      {!largeText && choice}
      <Button
        variant={draft.saved ? 'success' : 'primary'}
        label={draft.saved ? 'Сохранено' : 'Сохранить результат'}
        busy={saving.includes(keyOf(target))}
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
