import { Keyboard } from 'react-native';
import { useFieldChain } from '@/ui/useFieldChain';
import { EditorInput } from '../kit/EditorInput';
import { EditorRow } from '../kit/EditorRow';
import type { BodyValueName } from '../clients/records/wardProgress';
import { measurementFields, type TypedValues } from './measurementFields';

const NAMES = measurementFields.map(({ field }) => field);

interface MeasurementInputsProps {
  values: TypedValues;
  disabled: boolean;
  onChange: (changes: Partial<Record<BodyValueName, string>>) => void;
}

export function MeasurementInputs({ values, disabled, onChange }: MeasurementInputsProps) {
  const chained = useFieldChain(NAMES, Keyboard.dismiss);
  return (
    <EditorRow>
      {measurementFields.map(({ field, label }) => (
        <EditorInput
          key={field}
          {...chained(field)}
          numeric
          label={label}
          value={values[field]}
          onChange={(text) => onChange({ [field]: text })}
          disabled={disabled}
        />
      ))}
    </EditorRow>
  );
}
