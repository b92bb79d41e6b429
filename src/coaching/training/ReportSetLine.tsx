import { memo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatNumber, parseTypedNumber } from '@/lib/numbers';
import { AppText } from '@/ui/AppText';
import { NumberField } from '@/ui/NumberField';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space, surfaces, tones, TOUCH_SIZE, withOpacity } from '@/ui/theme';
import type { useFieldChain } from '@/ui/useFieldChain';
import { useLargeText } from '@/ui/useLargeText';
import type { WorkoutSet } from '../clients/records/coachingWorkout';
import type { ReportFact, SetEdit } from './reportCommand';

const FIELDS = {
  reps: 'Повторы',
  seconds: 'Секунды',
  load_kg: 'Кг',
  rir: 'RIR',
} as const;

type FieldName = keyof typeof FIELDS;

export function fieldsOf({ reps }: WorkoutSet, hasDetails: boolean) {
  const names: FieldName[] = [
    reps === null ? 'seconds' : 'reps',
    'load_kg',
    ...(hasDetails ? ['rir' as const] : []),
  ];
  return names.map((name) => ({ name, label: FIELDS[name] }));
}

/** Large text has its titles over the fields. */
export function ReportSetHeads({ hasDetails }: { hasDetails: boolean }) {
  const heads = ['Повт. / сек.', 'Кг', ...(hasDetails ? ['RIR'] : [])];
  return (
    <View aria-hidden style={styles.line}>
      <AppText variant="meta" tone="muted" centered style={styles.number}>
        Сет
      </AppText>
      <View style={styles.fields}>
        {heads.map((head) => (
          <AppText key={head} variant="meta" tone="muted" centered style={styles.cell}>
            {head}
          </AppText>
        ))}
      </View>
    </View>
  );
}

interface ReportSetLineProps extends ReportFact {
  planned: WorkoutSet;
  hasDetails: boolean;
  disabled: boolean;
  field: ReturnType<typeof useFieldChain<string>>;
  onMark: (setIndex: number, isDone: boolean) => void;
  onChange: (setIndex: number, changes: SetEdit) => void;
}

/** One line; with large text the mark stands over the fields. A mark draws its own line anew, not forty. */
export const ReportSetLine = memo(function ReportSetLine({
  planned,
  hasDetails,
  disabled,
  field,
  onMark,
  onChange,
  ...fact
}: ReportSetLineProps) {
  const largeText = useLargeText();
  const { set_index: at, isDone } = fact;
  return (
    <View style={largeText ? styles.stack : styles.line}>
      <Tappable
        role="checkbox"
        aria-label={`Подход ${at + 1} выполнен`}
        aria-checked={isDone}
        disabled={disabled}
        onPress={() => onMark(at, !isDone)}
        style={largeText ? styles.titledMark : styles.number}
      >
        <View style={[styles.mark, isDone && styles.marked]}>
          <AppText variant="figure" tone={isDone ? 'success' : 'soft'} centered>
            {isDone ? '✓' : at + 1}
          </AppText>
        </View>
        {largeText && <AppText tone="muted">{`Подход ${at + 1}`}</AppText>}
      </Tappable>
      <View style={[styles.fields, largeText && styles.wrapped]}>
        {fieldsOf(planned, hasDetails).map(({ name, label }) => (
          <ValueField
            key={name}
            label={label}
            spoken={`${label} подход ${at + 1}`}
            value={fact[name]}
            planned={planned[name]}
            isOwn={isDone || fact[name] !== planned[name]}
            disabled={disabled}
            onChange={(value) => onChange(at, { [name]: value })}
            chain={field(`${name}${at}`)}
          />
        ))}
      </View>
    </View>
  );
});

interface ValueFieldProps {
  label: string;
  spoken: string;
  value: number | null;
  planned: number | null;
  /** The member's word rather than the plan's. */
  isOwn: boolean;
  disabled: boolean;
  onChange: (value: number | null) => void;
  chain: ReturnType<ReportSetLineProps['field']>;
}

function ValueField({ label, spoken, value, planned, isOwn, disabled, onChange, chain }: ValueFieldProps) {
  const [typed, setTyped] = useState<string | null>(null);
  const largeText = useLargeText();
  const plan = `план ${planned === null ? '—' : formatNumber(planned, 3)}`;
  const known = value === null ? '' : formatNumber(value, 3);
  return (
    <View style={[styles.cell, largeText && styles.wideCell]}>
      <NumberField
        {...chain}
        label={label}
        labelHidden={!largeText}
        aria-label={spoken}
        accessibilityHint={plan}
        placeholder="—"
        readOnly={disabled}
        // As typed: "82," would lose its comma on the way through the number.
        value={typed !== null && parseTypedNumber(typed) === value ? typed : known}
        onChangeText={(text, number) => {
          setTyped(text);
          onChange(number);
        }}
        inputStyle={[styles.input, !isOwn && styles.asPlanned]}
      />
      <AppText aria-hidden variant="meta" tone="muted" centered style={styles.digits}>
        {plan}
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'flex-start', gap: space.sm },
  stack: { gap: space.sm },
  number: { width: TOUCH_SIZE },
  fields: { flex: 1, flexDirection: 'row', gap: space.sm },
  wrapped: { flexWrap: 'wrap' },
  cell: { flex: 1, gap: space.xxs },
  wideCell: { minWidth: 120 },
  titledMark: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-start', gap: space.md },
  mark: {
    justifyContent: 'center',
    minWidth: TOUCH_SIZE,
    minHeight: TOUCH_SIZE,
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: lines.control,
  },
  marked: { borderColor: withOpacity(tones.success, 0.45), backgroundColor: surfaces.success },
  // To be read from a bench.
  // A narrow phone's third column takes "102,5" only without the usual margins.
  input: {
    width: 'auto',
    marginHorizontal: -space.sm,
    minHeight: TOUCH_SIZE - 2,
    fontSize: 22,
    lineHeight: 28,
    paddingVertical: 9,
    fontWeight: '700',
    textAlign: 'center',
    fontVariant: ['tabular-nums'],
  },
  asPlanned: { color: tones.soft, fontWeight: '400' },
  digits: { fontVariant: ['tabular-nums'] },
});
