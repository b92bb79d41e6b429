import { useDeferredValue } from 'react';
import { StyleSheet, View } from 'react-native';
import { Appear } from '@/ui/Appear';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Notice } from '@/ui/Notice';
import { NumberField } from '@/ui/NumberField';
import { Tappable } from '@/ui/Tappable';
import { useTextScale } from '@/ui/textScale';
import { lines, radius, space } from '@/ui/theme';
import { useFieldChain } from '@/ui/useFieldChain';
import { useLargeText } from '@/ui/useLargeText';
import type { ActivityDay, ActivityEntry } from '../day/activityDay';
import { isDurationPlank, plannedSetCount } from '../workout/items';
import type { ExerciseLog, SetLog } from './createSetLog';
import { MAX_SET_DRAFTS } from './setDrafts';

const FORMS = {
  repetitions: {
    hint: 'Запиши факт. Вес можно оставить пустым, если пока не отслеживаешь.',
    columns: [
      { name: 'actual_reps', head: 'Повт.', unit: 'повт.', spoken: 'повторения', keys: 'numeric' },
      { name: 'weight_kg', head: 'Кг', unit: 'кг', spoken: 'вес', keys: 'decimal' },
    ],
  },
  hold: {
    hint: 'Запиши время удержания каждого подхода. Вес для планки не используется.',
    columns: [
      {
        name: 'actual_duration_seconds',
        head: 'Время, сек',
        unit: 'секунды',
        spoken: 'время',
        keys: 'numeric',
      },
    ],
  },
} as const;

type Column = (typeof FORMS)[keyof typeof FORMS]['columns'][number];

const INPUT_LINE = 28;
const INPUT_EDGES = 2 * (space.md + 1);

const UNSENT_TEXTS = {
  on_phone: 'Они останутся на телефоне до конца недели. Нажми «Сохранить», когда появится связь.',
  in_memory: 'Записать их на телефон тоже не удалось. Не закрывай экран и нажми «Сохранить» ещё раз.',
};

interface SetDrawerProps {
  day: ActivityDay;
  entry: ActivityEntry;
  log: ExerciseLog;
  setLog: SetLog;
  onClose: () => void;
}

export function SetDrawer({ day, entry, log: { drafts, saving, unsent }, setLog, onClose }: SetDrawerProps) {
  const largeText = useLargeText();
  const { hint, columns } = FORMS[isDurationPlank(entry.item) ? 'hold' : 'repetitions'];
  const planned = plannedSetCount(entry.item);
  const failure = unsent === 'typed' ? undefined : unsent;
  const type: SetCellProps['onType'] = (at, name, typed) =>
    setLog.updateExerciseSetDraft(entry.key, at, name, typed);
  const save = () => void setLog.saveExerciseSets(day, entry);
  const field = useSetFields(drafts.length, columns, save);
  // The sets are most of what there is to draw: the drawer opens with room for them, and they follow right after.
  // Stacked by large text they would need another height, and are drawn with it.
  const areSetsDrawn = useDeferredValue(true, largeText);
  const setHeight = INPUT_LINE * useTextScale() + INPUT_EDGES;

  return (
    <Appear style={styles.drawer}>
      <Tappable aria-expanded onPress={onClose}>
        <View style={styles.handle} />
        <View style={styles.title}>
          <AppText variant="bodyStrong">Подходы</AppText>
          {/* The notice under the button is out of sight when the keyboard's "done" has saved. */}
          {failure && (
            <AppText variant="smallStrong" tone="warning">
              не отправлены
            </AppText>
          )}
        </View>
        <AppText variant="meta" tone="muted">
          {hint}
        </AppText>
      </Tappable>
      {!largeText && (
        <View aria-hidden style={styles.row}>
          <AppText variant="meta" tone="soft" centered style={styles.number}>
            Сет
          </AppText>
          {columns.map(({ head }) => (
            <AppText key={head} variant="meta" tone="soft" centered style={styles.cell}>
              {head}
            </AppText>
          ))}
        </View>
      )}
      {!areSetsDrawn && <View style={{ height: drafts.length * (setHeight + space.sm) - space.sm }} />}
      {areSetsDrawn &&
        drafts.map((draft, at) => (
          <View key={at} style={largeText ? styles.stack : styles.row}>
            <View style={!largeText && styles.number}>
              <AppText variant="bodyStrong" tone="soft" centered={!largeText}>
                {largeText ? `Сет ${at + 1}` : at + 1}
              </AppText>
              {at >= planned && (
                <AppText variant="meta" tone="accent" centered={!largeText}>
                  доп.
                </AppText>
              )}
            </View>
            {columns.map((column) => (
              <SetCell
                key={column.name}
                at={at}
                column={column}
                value={draft[column.name]}
                field={field}
                onType={type}
              />
            ))}
          </View>
        ))}
      <ButtonRow>
        <Button
          variant="quiet"
          icon="plus"
          label="Добавить подход"
          disabled={drafts.length >= MAX_SET_DRAFTS}
          onPress={() => setLog.addExerciseSetDraft(entry)}
        />
        {drafts.length > planned && (
          <Button
            variant="quiet"
            icon="minus"
            label="Убрать последний"
            onPress={() => setLog.removeLastExtraExerciseSetDraft(entry)}
          />
        )}
      </ButtonRow>
      <Button label="Сохранить" busy={saving} onPress={save} />
      {failure && (
        <Notice
          kind="warning"
          icon="cloud-alert-outline"
          title="Подходы не отправлены"
          text={UNSENT_TEXTS[failure]}
        />
      )}
    </Appear>
  );
}

/** Depends on the number of sets and not on their texts, so that a typed digit redraws its own cell only. */
function useSetFields(count: number, columns: readonly Column[], onDone: () => void) {
  const names = Array.from({ length: count }, (_, at) => columns.map(({ name }) => `${at}:${name}`));
  return useFieldChain(names.flat(), onDone);
}

interface SetCellProps {
  at: number;
  column: Column;
  value: string;
  field: ReturnType<typeof useSetFields>;
  onType: (at: number, name: Column['name'], typed: string) => void;
}

function SetCell({ at, column: { name, unit, spoken, keys }, value, field, onType }: SetCellProps) {
  const largeText = useLargeText();
  return (
    <NumberField
      {...field(`${at}:${name}`)}
      label={`Подход ${at + 1}, ${spoken}`}
      labelHidden
      placeholder={unit}
      unit={largeText && value ? unit : undefined}
      inputMode={keys}
      value={value}
      onChangeText={(typed) => onType(at, name, typed)}
      style={!largeText && styles.cell}
      inputStyle={[styles.input, !!value && styles.typed]}
    />
  );
}

const styles = StyleSheet.create({
  drawer: { gap: space.sm, borderTopWidth: 1, borderTopColor: lines.soft },
  handle: {
    alignSelf: 'center',
    width: 36,
    height: 4,
    marginTop: space.sm,
    borderRadius: radius.pill,
    backgroundColor: lines.control,
  },
  title: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: space.sm },
  row: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  stack: { gap: space.sm },
  number: { width: 36 },
  cell: { flex: 1 },
  // As high empty as filled, and large enough to be read from a bench.
  input: { lineHeight: INPUT_LINE, paddingVertical: space.md, textAlign: 'center' },
  typed: { fontSize: 22, fontWeight: '700' },
});
