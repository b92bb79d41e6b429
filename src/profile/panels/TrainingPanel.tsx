/*
 * Edits where and on which days the person trains, and leads to the strength goal. It keeps no
 * state: choices leave through `onEdit` as partial form changes and come back as props. Days are
 * offsets from the start of the plan, not weekdays, so one helper turns an offset into a weekday
 * name for both the tiles and the recovery hint.
 */
import { addDays, type LocalDay, localToday, weekdayIndex, WEEKDAYS } from '@/lib/localDay';
import { buildTrainingRecoveryHint } from '@/lib/training/trainingRecoveryHint';
import { AppText } from '@/ui/AppText';
import { Chips } from '@/ui/Chips';
import { Notice } from '@/ui/Notice';
import { EQUIPMENT_MODES } from '../form/choices';
import type { FormChanges } from '../form/profileForm';
import { LinkCard } from './LinkCard';
import { Hint, SectionHeader } from './SectionHeader';
import { Tiles } from './Tiles';

interface TrainingPanelProps {
  summary: string;
  equipmentMode: string;
  days: number[];
  /** The days count from it. A plan that hasn't started would start today. */
  planStartYmd: LocalDay | null;
  hasStrengthGoal: boolean;
  onEdit: (changes: FormChanges) => void;
  onStrength: () => void;
}

export function TrainingPanel(props: TrainingPanelProps) {
  const { summary, equipmentMode, days, planStartYmd, hasStrengthGoal, onEdit, onStrength } = props;
  const trains = equipmentMode !== 'none';
  // A strength goal opens the choice of days even when the equipment mode is 'none'.
  const mayChooseDays = trains || hasStrengthGoal;
  // With a plan that starts on a Wednesday, offset 2 names Friday. Without a start date the count
  // begins today, so the same offset names another weekday tomorrow.
  const weekday = (offset: number) => WEEKDAYS[weekdayIndex(addDays(planStartYmd ?? localToday(), offset))];

  function toggle(day: number) {
    // Both branches build a new array, so the sorting in place below doesn't touch the `days`
    // prop. From [1, 5], pressing 3 gives [1, 3, 5], and pressing 5 gives [1].
    const chosen = days.includes(day) ? days.filter((other) => other !== day) : [...days, day];
    onEdit({ trainingDaysPref: chosen.sort((a, b) => a - b) });
  }

  // The tiles take only their number from WEEKDAYS: the index is the value, and the name comes
  // from `weekday`. The tile of day 0 is disabled in every case, the others until `mayChooseDays`
  // holds.
  return (
    <>
      <SectionHeader
        title="Тренировки"
        text={trains && days.length === 0 ? summary : `${summary} · можно позже`}
      />
      <Chips
        label="Где тренироваться"
        options={EQUIPMENT_MODES}
        selected={equipmentMode}
        onPress={(value) => onEdit({ equipmentMode: value })}
      />
      <Hint>{trains ? 'Нужно только для тренировочного плана.' : 'Можно пропустить сейчас.'}</Hint>
      <LinkCard
        icon="weight-lifter"
        title={hasStrengthGoal ? 'Силовой блок' : 'Добавить силовую цель'}
        subtitle={
          hasStrengthGoal
            ? 'Изменить упражнение, текущий уровень или цель.'
            : 'Выбрать упражнение и назначить проверку уровня.'
        }
        onPress={onStrength}
      />
      <Tiles
        label="Дни тренировок"
        options={WEEKDAYS.map((_, day) => ({ value: day, disabled: day === 0 || !mayChooseDays }))}
        selected={days}
        minWidth={70}
        onPress={toggle}
      >
        {({ value }, tone) => (
          <AppText variant="smallStrong" tone={tone}>{`${value} · ${weekday(value)}`}</AppText>
        )}
      </Tiles>
      <Notice
        text={
          mayChooseDays
            ? buildTrainingRecoveryHint(days, (day) => `${weekday(day)} (день ${day})`).text
            : 'Выбор дней станет доступен после включения обычных тренировок или силовой цели.'
        }
      />
    </>
  );
}
