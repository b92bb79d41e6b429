import { EditorInput } from '../kit/EditorInput';
import { EditorRow } from '../kit/EditorRow';
import type { BodyValueName } from '../clients/records/wardProgress';
import { measurementFields, type TypedValues } from './measurementFields';

interface MeasurementInputsProps {
  values: TypedValues;
  disabled: boolean;
  onChange: (changes: Partial<Record<BodyValueName, string>>) => void;
}

export function MeasurementInputs({ values, disabled, onChange }: MeasurementInputsProps) {
  return (
    <EditorRow>
      {measurementFields.map(({ field, label }) => (
        <EditorInput
          key={field}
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
