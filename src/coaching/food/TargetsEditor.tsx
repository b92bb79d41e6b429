/*
 * Edits a day's four nutrition targets and the date they start from. It keeps no form state:
 * values come from the caller's draft or from a command still waiting, and edits go back as
 * partial changes. Saving either builds a new command from the parsed figures or passes the
 * waiting one on untouched. The conversion from targets to text is exported because the caller
 * fills its draft with it too.
 */
import { Keyboard } from 'react-native';
import type { LocalDay } from '@/lib/localDay';
import { formatNumber, parseTypedNumber } from '@/lib/numbers';
import type { Macros } from '@/lib/nutrition/per100';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { useFieldChain } from '@/ui/useFieldChain';
import type { TargetsCommand } from '../clients/createWorkspaceClient';
import type { WardDayDetail } from '../clients/records/wardDay';
import { EditorAction } from '../kit/EditorAction';
import { EditorInput } from '../kit/EditorInput';
import { EditorRow } from '../kit/EditorRow';
import { localDay } from '../kit/monthDays';
import { TrainingCalendar } from '../kit/TrainingCalendar';
import { targetsCommand } from './wardTargets';

const FIELDS = [
  { name: 'kcal', label: 'Ккал' },
  { name: 'protein', label: 'Белки, г' },
  { name: 'fat', label: 'Жиры, г' },
  { name: 'carbs', label: 'Углеводы, г' },
] as const;
/**
 * Gives the field chain the same order as the inputs.
 */
const NAMES = FIELDS.map(({ name }) => name);

/** The targets as typed. */
export interface TargetsForm extends Record<keyof Macros, string> {
  /**
   * Not used by the editor itself; the caller reads it to decide whether to show the editor.
   */
  isOpen: boolean;
  effectiveDay: LocalDay;
}

/**
 * Null targets give empty fields and not zeros. A command can be passed as well, since it carries
 * the same four figures, and that is how a waiting one is shown.
 */
export function targetsForm(targets: Macros | null, effectiveDay: LocalDay): Omit<TargetsForm, 'isOpen'> {
  const textOf = (name: keyof Macros) => (targets ? formatNumber(targets[name], 3) : '');
  return {
    effectiveDay,
    kcal: textOf('kcal'),
    protein: textOf('protein'),
    fat: textOf('fat'),
    carbs: textOf('carbs'),
  };
}

interface TargetsEditorProps {
  detail: WardDayDetail;
  form: TargetsForm;
  pending: TargetsCommand | null;
  isBusy: boolean;
  onChange: (changes: Partial<TargetsForm>) => void;
  onSave: (command: TargetsCommand) => void;
}

export function TargetsEditor({ detail, form, pending, isBusy, onChange, onSave }: TargetsEditorProps) {
  // The end of the chain only closes the keyboard; saving takes a press on the button.
  const field = useFieldChain(NAMES, Keyboard.dismiss);
  const today = localDay();
  // A waiting command hides the draft, so what is on screen is exactly what a repeat will send.
  const shown = pending ? targetsForm(pending, pending.effective_day as LocalDay) : form;
  // The form may have been open since yesterday.
  const effectiveDay = pending || shown.effectiveDay > today ? shown.effectiveDay : today;
  // Text that cannot be read becomes 0, which the completeness check below turns down, so it never
  // reaches a new command.
  const amountOf = (name: keyof Macros) => parseTypedNumber(shown[name]) ?? 0;
  const daily = {
    kcal: amountOf('kcal'),
    protein: amountOf('protein'),
    fat: amountOf('fat'),
    carbs: amountOf('carbs'),
  };
  // All four must be above zero; one empty field is enough to disable saving.
  const isComplete = Object.values(daily).every((amount) => amount > 0);
  // Locks the inputs and the calendar but not the button, which must stay usable to repeat a
  // waiting command.
  const isLocked = isBusy || pending !== null;

  return (
    <Card>
      <AppText variant="small" tone="muted">
        Применять с выбранной даты. Прошлые дни не меняются.
      </AppText>
      <TrainingCalendar
        value={effectiveDay}
        minDate={today}
        onChange={(day) => onChange({ effectiveDay: day })}
        disabled={isLocked}
      />
      <EditorRow>
        {FIELDS.map(({ name, label }) => (
          <EditorInput
            key={name}
            {...field(name)}
            numeric
            label={label}
            value={shown[name]}
            onChange={(text) => onChange({ [name]: text })}
            disabled={isLocked}
          />
        ))}
      </EditorRow>
      <EditorAction
        variant="primary"
        label={pending ? 'Повторить сохранение' : 'Сохранить цели'}
        busy={isBusy}
        disabled={!pending && !isComplete}
        onPress={() => onSave(pending ?? targetsCommand(detail, effectiveDay, daily))}
      />
    </Card>
  );
}
