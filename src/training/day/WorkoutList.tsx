import { useEffect, useMemo, useState } from 'react';
import { createCountdown } from '@/lib/countdown';
import { AppText } from '@/ui/AppText';
import { Notice } from '@/ui/Notice';
import { createSetLog } from '../sets/createSetLog';
import { createWarmupMarks } from '../warmup/createWarmupMarks';
import { MarkButton } from '../warmup/MarkButton';
import { isPreparationTrainingItem, itemTitle } from '../workout/items';
import { DEFAULT_REST_SECONDS } from '../workout/rest';
import type { ActivityDay } from './activityDay';
import { ChangesBox } from './ChangesBox';
import { ExerciseRow } from './ExerciseRow';
import { RestTimerBox } from './RestTimerBox';

/** Its rows stand directly in the screen's scroll view, so that each knows where to scroll to. */
export function WorkoutList({ day, scrollTo }: { day: ActivityDay; scrollTo: (y: number) => void }) {
  const { userId, ymd, weekIndex, dayIndex, planRevisionId } = day;
  const [setLog] = useState(() => createSetLog({ userId, ymd }));
  const marks = useMemo(
    () => createWarmupMarks({ userId, ymd, weekIndex, dayIndex: dayIndex ?? -1, planRevisionId }),
    [userId, ymd, weekIndex, dayIndex, planRevisionId],
  );
  const [rest] = useState(() => createCountdown(DEFAULT_REST_SECONDS));
  const [restingKey, setRestingKey] = useState('');
  useEffect(() => void setLog.recallUnsent(), [setLog]);
  useEffect(() => void marks.load(), [marks]);

  function startRestTimer(key: string, seconds: number) {
    rest.start(seconds);
    setRestingKey(key);
  }

  return (
    <>
      <AppText variant="subheading" role="heading" aria-level={2}>
        План тренировки
      </AppText>
      <ChangesBox day={day} />
      {day.entries.length === 0 && (
        <Notice
          icon="leaf"
          text="Сегодня без силового списка: держим активность и восстановление по режиму."
        />
      )}
      {day.entries.map((entry) => (
        <ExerciseRow
          key={entry.key}
          day={day}
          entry={entry}
          setLog={setLog}
          onRest={startRestTimer}
          scrollTo={scrollTo}
          resting={entry.key === restingKey}
        >
          {entry.key === restingKey && (
            <RestTimerBox title={itemTitle(entry.item)} countdown={rest} onClose={() => setRestingKey('')} />
          )}
          {isPreparationTrainingItem(entry.item) && (
            <MarkButton marks={marks} item={entry.item} index={entry.index} />
          )}
        </ExerciseRow>
      ))}
    </>
  );
}
