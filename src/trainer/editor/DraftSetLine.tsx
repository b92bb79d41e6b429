import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { radius, space, surfaces, TOUCH_SIZE } from '@/ui/theme';
import type { useFieldChain } from '@/ui/useFieldChain';
import { useLargeText } from '@/ui/useLargeText';
import { SetInput } from './SetInput';
import { isSoundField, type SetField } from './workoutCommand';
import type { DraftSet } from './workoutDraft';

interface Column {
  name: SetField;
  head: string;
  spoken: string;
  placeholder: string;
  maxLength: number;
}

const COLUMNS: readonly Column[] = [
  { name: 'amount', head: 'Повт./с', spoken: 'Повторы или секунды', placeholder: '—', maxLength: 8 },
  { name: 'weight', head: 'Кг', spoken: 'Вес', placeholder: '—', maxLength: 8 },
  { name: 'rir', head: 'RIR', spoken: 'RIR', placeholder: '—', maxLength: 8 },
  { name: 'rest', head: 'Отдых', spoken: 'Отдых мин:сек', placeholder: '0:40', maxLength: 6 },
];

export const SET_FIELDS: readonly SetField[] = COLUMNS.map(({ name }) => name);

/** Large text has them over the fields. */
export function DraftSetHeads() {
  return (
    <View aria-hidden style={styles.line}>
      <AppText variant="meta" tone="muted" centered style={styles.unit}>
        №
      </AppText>
      {COLUMNS.map(({ name, head }) => (
        <AppText key={name} variant="meta" tone="muted" centered style={widths[name]}>
          {head}
        </AppText>
      ))}
      <View style={[styles.remove, styles.intoMargin]} />
    </View>
  );
}

interface DraftSetLineProps {
  set: DraftSet;
  /** Its position, from 0. */
  at: number;
  disabled: boolean;
  canRemove: boolean;
  field: ReturnType<typeof useFieldChain<string>>;
  onChange: (at: number, changes: Partial<DraftSet>) => void;
  onRemove: (at: number) => void;
  /** The rest's field was left. */
  onRestCommit: (text: string) => void;
}

/** One line; with large text two, with their titles over the fields. */
export function DraftSetLine({
  set,
  at,
  disabled,
  canRemove,
  field,
  onChange,
  onRemove,
  onRestCommit,
}: DraftSetLineProps) {
  const largeText = useLargeText();
  const number = at + 1;
  const isReps = set.mode === 'reps';

  const unit = (
    <Tappable
      aria-label={`Подход ${number}: ${isReps ? 'повторы' : 'секунды'}, переключить`}
      disabled={disabled}
      onPress={() => onChange(at, { mode: isReps ? 'seconds' : 'reps' })}
      style={[styles.unit, styles.switch]}
      pressedStyle={styles.pressed}
    >
      <AppText variant="smallStrong" centered>
        {number}
      </AppText>
      <AppText variant="meta" tone="accent" centered>
        {isReps ? 'повт' : 'сек'}
      </AppText>
    </Tappable>
  );

  const remove = (
    <Tappable
      aria-label={`Удалить подход ${number}`}
      disabled={disabled || !canRemove}
      onPress={() => onRemove(at)}
      style={[styles.remove, !largeText && styles.intoMargin]}
      pressedStyle={styles.pressed}
    >
      <Icon name="close" size={18} tone="muted" />
    </Tappable>
  );

  const fields = COLUMNS.map((column) => (
    <SetCell
      key={column.name}
      column={column}
      at={at}
      text={set[column.name] ?? ''}
      isSound={isSoundField(set, column.name)}
      disabled={disabled}
      field={field}
      onChange={onChange}
      onRestCommit={onRestCommit}
    />
  ));

  if (!largeText) {
    return (
      <View style={styles.line}>
        {unit}
        {fields}
        {remove}
      </View>
    );
  }
  return (
    <View style={styles.block}>
      <View style={styles.side}>
        {unit}
        {remove}
      </View>
      <View style={styles.wrapped}>{fields}</View>
    </View>
  );
}

interface SetCellProps extends Pick<
  DraftSetLineProps,
  'at' | 'disabled' | 'field' | 'onChange' | 'onRestCommit'
> {
  column: Column;
  text: string;
  isSound: boolean;
}

/** A component of its own, so that a key redraws only the cell it is typed into. */
function SetCell({ column, at, text, isSound, disabled, field, onChange, onRestCommit }: SetCellProps) {
  const { name, head, spoken, placeholder, maxLength } = column;
  const largeText = useLargeText();
  const input = (
    <SetInput
      {...field(`${name}${at}`)}
      aria-label={`Подход ${at + 1}: ${spoken}`}
      accessibilityHint={isSound ? undefined : 'Проверьте значение'}
      placeholder={placeholder}
      maxLength={maxLength}
      readOnly={disabled}
      value={text}
      onChangeText={(typed) => onChange(at, { [name]: typed })}
      onBlur={name === 'rest' ? () => onRestCommit(text) : undefined}
      isWrong={!isSound}
      width={largeText ? undefined : widths[name]}
    />
  );
  if (!largeText) return input;
  return (
    <View style={styles.titled}>
      <AppText aria-hidden variant="meta" tone="muted">
        {head}
      </AppText>
      {input}
    </View>
  );
}

/** By the longest usual entry: "12", "102,5", "3" and "10:00". */
const widths = StyleSheet.create({
  amount: { flex: 1 },
  weight: { flex: 1.2 },
  rir: { flex: 0.8 },
  rest: { flex: 1.2 },
});

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
  block: { flexDirection: 'row', gap: space.sm, paddingVertical: space.xs },
  side: { alignItems: 'center', justifyContent: 'space-around' },
  wrapped: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  titled: { flexGrow: 1, flexBasis: '40%', gap: space.xxs },
  unit: { minWidth: TOUCH_SIZE },
  switch: { paddingHorizontal: space.xs, borderRadius: radius.control, backgroundColor: surfaces.control },
  pressed: { backgroundColor: surfaces.selected },
  remove: { width: TOUCH_SIZE, alignItems: 'center' },
  // Leaves the fields their room.
  intoMargin: { marginRight: -space.md },
});
