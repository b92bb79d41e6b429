import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { TextField } from '@/ui/TextField';
import { radius, space, surfaces, TOUCH_SIZE } from '@/ui/theme';
import type { useFieldChain } from '@/ui/useFieldChain';
import { useLargeText } from '@/ui/useLargeText';
import { isSoundField, type SetField } from './workoutCommand';
import type { DraftSet } from './workoutDraft';

/** Widths go by the longest usual entry: "12", "102,5", "3" and "10:00". */
const FIELDS = [
  { name: 'amount', head: 'Повт./с', spoken: 'Повторы или секунды', placeholder: '—', share: 1, most: 8 },
  { name: 'weight', head: 'Кг', spoken: 'Вес', placeholder: '—', share: 1.2, most: 8 },
  { name: 'rir', head: 'RIR', spoken: 'RIR', placeholder: '—', share: 0.8, most: 8 },
  { name: 'rest', head: 'Отдых', spoken: 'Отдых мин:сек', placeholder: '0:40', share: 1.2, most: 6 },
] as const;

export const SET_FIELDS: readonly SetField[] = FIELDS.map(({ name }) => name);

/** Large text has them over the fields. */
export function DraftSetHeads() {
  return (
    <View aria-hidden style={styles.line}>
      <AppText variant="meta" tone="muted" centered style={styles.unit}>
        №
      </AppText>
      {FIELDS.map(({ name, head, share }) => (
        <AppText key={name} variant="meta" tone="muted" centered style={{ flex: share }}>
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

  const fields = FIELDS.map(({ name, head, spoken, placeholder, share, most }) => {
    const isSound = isSoundField(set, name);
    return (
      <TextField
        key={name}
        {...field(`${name}${at}`)}
        label={head}
        labelHidden={!largeText}
        aria-label={`Подход ${number}: ${spoken}`}
        accessibilityHint={isSound ? undefined : 'Проверьте значение'}
        placeholder={placeholder}
        inputMode="decimal"
        selectTextOnFocus
        maxLength={most}
        readOnly={disabled}
        value={set[name] ?? ''}
        onChangeText={(text) => onChange(at, { [name]: text })}
        onBlur={name === 'rest' ? () => onRestCommit(set.rest ?? '') : undefined}
        style={largeText ? styles.wideField : { flex: share }}
        inputStyle={[styles.input, !isSound && styles.wrong]}
      />
    );
  });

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

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
  block: { flexDirection: 'row', gap: space.sm, paddingVertical: space.xs },
  side: { alignItems: 'center', justifyContent: 'space-around' },
  wrapped: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  wideField: { flexGrow: 1, flexBasis: '40%' },
  unit: { minWidth: TOUCH_SIZE },
  switch: { borderRadius: radius.control, backgroundColor: surfaces.control },
  pressed: { backgroundColor: surfaces.selected },
  remove: { width: TOUCH_SIZE, alignItems: 'center' },
  // Leaves the fields their room.
  intoMargin: { marginRight: -space.md },
  // To be read from a bench. Without the usual margins a narrow phone's column takes "102,5".
  input: {
    width: 'auto',
    marginHorizontal: -space.sm,
    minHeight: TOUCH_SIZE - 2,
    paddingVertical: 9,
    fontSize: 19,
    lineHeight: 26,
    fontWeight: '700',
    textAlign: 'center',
    fontVariant: ['tabular-nums'],
  },
  wrong: { backgroundColor: surfaces.danger },
});
