/*
 * Draws the result form of a training day and passes each edit upward as a partial change; the
 * draft itself belongs to the caller. The one piece of state kept here is whether the body-weight
 * field stands emptied. Edits to a set go out with the set's position, edits to the other fields
 * as part of a draft. The completion box is worked out anew from the draft on each render, so it
 * follows the typing. The choice between trained and not trained is exported apart, since the
 * panel decides where it stands.
 */
import { useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Icon } from '@/ui/Icon';
import { NumberField } from '@/ui/NumberField';
import { Segmented } from '@/ui/Segmented';
import { TextField } from '@/ui/TextField';
import { lines, space, surfaces, tones } from '@/ui/theme';
import { useFieldChain } from '@/ui/useFieldChain';
import {
  bodyWeightText,
  type CheckinTarget,
  getStrengthCompletion,
  type SetResult,
  type StrengthCheckinDraft,
} from '../checkin/checkinDraft';
import { inputValue, isBodyweightStrengthExercise } from '../loads';
import { looks } from '../looks';
import { SetRow } from './SetRow';
import type { StrengthRestTimer } from './useRestTimer';

/**
 * Text and not numbers, since the draft keeps the reserve as text and '3+' has no numeric form.
 */
const RESERVES = ['0', '1', '2', '3+'].map((value) => ({ value, label: value }));

/**
 * Has no entry for 'empty': Completion returns before it looks that kind up. A further kind needs
 * an entry here or a return there.
 */
const COMPLETION_LOOKS = {
  complete: { tone: 'success', fill: surfaces.success },
  partial: { tone: 'accent', fill: surfaces.selected },
  adjust: { tone: 'danger', fill: surfaces.danger },
  skipped: { tone: 'soft', fill: surfaces.control },
} as const;

interface DraftProps {
  draft: StrengthCheckinDraft;
  /**
   * Gets only the fields that changed, such as { reserve: '2' }, not a whole draft.
   */
  onChange: (changes: Partial<StrengthCheckinDraft>) => void;
}

export interface CheckinFormProps extends DraftProps {
  target: CheckinTarget;
  restLabel: string;
  timer: StrengthRestTimer;
  /**
   * The position is the index in draft.set_results, counted from 0, and not the set_number that
   * the member sees.
   */
  onSetChange: (position: number, changes: Partial<SetResult>) => void;
  /**
   * The comment is the last field, so the panel scrolls to its end on this call.
   */
  onCommentFocus: () => void;
}

export function CheckinForm({
  draft,
  target,
  restLabel,
  timer,
  onChange,
  onSetChange,
  onCommentFocus,
}: CheckinFormProps) {
  // Two sets give load0, reps0, load1, reps1, the order in which the fields stand on the screen.
  // SetRow builds the same names from its position, so a change of the pattern has to be made in
  // both places.
  const setFields = draft.set_results.flatMap((_, at) => [`load${at}`, `reps${at}`]);
  const field = useFieldChain(['bodyWeight', ...setFields], Keyboard.dismiss);
  /** While another weight is typed. Refilled at once, the field would make "8279" of it. */
  const [isWeightEmptied, setWeightEmptied] = useState(false);
  return (
    <View style={[styles.form, draft.saved && styles.saved]}>
      <View style={looks.ends}>
        <AppText variant="subheading" role="heading" aria-level={2}>
          Результат тренировки
        </AppText>
        {draft.saved && (
          <AppText variant="smallStrong" tone="success">
            Сохранено
          </AppText>
        )}
      </View>
      {/* A level check has no plan to fall short of. */}
      {target.day.strength?.day_type !== 'assessment' && <Completion draft={draft} />}
      {isBodyweightStrengthExercise(target.exerciseId) && (
        <NumberField
          label="Свой вес, кг"
          hint="По умолчанию берём вес из профиля или последнего прогресса. Меняй только если сегодня вес тела другой."
          placeholder={inputValue(target.profileWeightKg ?? 77)}
          value={isWeightEmptied ? '' : bodyWeightText(draft, target)}
          onChangeText={(text) => {
            // Clearing the field raises the flag, so an empty value is shown in place of what
            // bodyWeightText gives. The next character lowers it again, and so does leaving the
            // field, after which the text from bodyWeightText is back.
            setWeightEmptied(text === '');
            // The emptied text goes into the draft as well; the flag changes only what is shown.
            onChange({ body_weight: text });
          }}
          onBlur={() => setWeightEmptied(false)}
          {...field('bodyWeight')}
        />
      )}
      <View style={looks.ends}>
        <AppText variant="smallStrong">Факт по подходам</AppText>
        <AppText variant="small" tone="muted">
          Отдых {restLabel}
        </AppText>
      </View>
      {draft.set_results.map((set, at) => (
        <SetRow
          key={at}
          set={set}
          position={at}
          exerciseId={target.exerciseId}
          timer={timer}
          field={field}
          onChange={onSetChange}
        />
      ))}
      <View style={looks.tight}>
        <AppText variant="smallStrong">Запас в последнем рабочем подходе</AppText>
        <AppText variant="small" tone="muted">
          Сколько чистых повторений ещё оставалось без развала техники?
        </AppText>
      </View>
      <Segmented
        label="Запас в последнем рабочем подходе"
        options={RESERVES}
        selected={draft.reserve}
        onPress={(reserve) => onChange({ reserve })}
      />
      <TextField
        label="Комментарий для системы"
        icon="brain"
        multiline
        placeholder="Например: тяжело, но техника чистая"
        value={draft.note}
        onChangeText={(note) => onChange({ note })}
        onFocus={onCommentFocus}
      />
    </View>
  );
}

/**
 * Shows how the typed sets compare with the plan. The line with the totals needs planned reps: 12
 * done of 15 planned reads «Факт: 12 из 15 повторов», while a plan total of 0 leaves the line out.
 */
function Completion({ draft }: { draft: StrengthCheckinDraft }) {
  const { kind, title, text, plannedTotal, actualTotal } = getStrengthCompletion(draft);
  // Has to stay ahead of the lookup: it also narrows the kind to the keys that COMPLETION_LOOKS
  // has.
  if (kind === 'empty') return null;
  const { tone, fill } = COMPLETION_LOOKS[kind];
  return (
    <View style={[looks.box, { backgroundColor: fill }]}>
      <View style={looks.line}>
        <Icon
          name={kind === 'complete' ? 'check-circle-outline' : 'information-outline'}
          size={18}
          tone={tone}
        />
        <AppText variant="bodyStrong" tone={tone} style={looks.grow}>
          {title}
        </AppText>
      </View>
      <AppText variant="small" tone="soft">
        {text}
      </AppText>
      {plannedTotal > 0 && (
        <AppText variant="smallStrong">
          Факт: {actualTotal} из {plannedTotal} повторов
        </AppText>
      )}
    </View>
  );
}

/**
 * Neither button is checked while done is an empty string. A press moves the choice to 'done' or
 * 'failed', and from then on the pair can only switch between these two. The radio roles tell a
 * screen reader of the choice that sighted users see by colour.
 */
export function TrainedChoice({ draft: { done }, onChange }: DraftProps) {
  return (
    <View role="radiogroup" aria-label="Была ли тренировка">
      <ButtonRow>
        <Button
          role="radio"
          aria-checked={done === 'done'}
          variant={done === 'done' ? 'success' : 'secondary'}
          label="Тренировался"
          style={styles.choice}
          onPress={() => onChange({ done: 'done' })}
        />
        <Button
          role="radio"
          aria-checked={done === 'failed'}
          variant={done === 'failed' ? 'danger' : 'secondary'}
          label="Не тренировался"
          style={styles.choice}
          onPress={() => onChange({ done: 'failed' })}
        />
      </ButtonRow>
    </View>
  );
}

/**
 * The saved style sets nothing but the colour of the top border, so it has to follow the form
 * style in the array to override it.
 */
const styles = StyleSheet.create({
  form: { gap: space.md, paddingTop: space.md, borderTopWidth: 2, borderTopColor: lines.soft },
  saved: { borderTopColor: tones.success },
  choice: { paddingHorizontal: space.sm },
});
