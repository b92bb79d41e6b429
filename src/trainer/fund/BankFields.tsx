import { Keyboard, View } from 'react-native';
import type { BankDetails } from '@/coaching/clients/bankDetails';
import { EditorInput } from '@/coaching/kit/EditorInput';
import { AppText } from '@/ui/AppText';
import { space } from '@/ui/theme';
import { useFieldChain } from '@/ui/useFieldChain';

interface BankField {
  name: Exclude<keyof BankDetails, 'currency'>;
  label: string;
  longest: number;
  isNumber?: boolean;
}

const FIELDS: BankField[] = [
  { name: 'recipient_name', label: 'ФИО получателя', longest: 200 },
  { name: 'account_number', label: 'Номер счёта — 20 цифр', longest: 20, isNumber: true },
  { name: 'bank_name', label: 'Банк получателя', longest: 200 },
  { name: 'bik', label: 'БИК — 9 цифр', longest: 9, isNumber: true },
  { name: 'correspondent_account', label: 'Корреспондентский счёт — 20 цифр', longest: 20, isNumber: true },
  { name: 'bank_inn', label: 'ИНН банка — 10 цифр', longest: 10, isNumber: true },
];
const NAMES = FIELDS.map(({ name }) => name);

interface BankFieldsProps {
  value: BankDetails;
  onChange: (value: BankDetails) => void;
  disabled?: boolean;
}

export function BankFields({ value, onChange, disabled = false }: BankFieldsProps) {
  const field = useFieldChain(NAMES, Keyboard.dismiss);
  return (
    <>
      <AppText variant="small" tone="soft">
        Реквизиты рублёвого счёта из приложения банка. Номер карты не нужен.
      </AppText>
      {FIELDS.map(({ name, label, longest, isNumber }) => (
        <EditorInput
          key={name}
          {...field(name)}
          label={label}
          value={value[name]}
          numeric={isNumber}
          // A number is cut only once the blanks that a bank's app copies along are out.
          maxLength={isNumber ? undefined : longest}
          disabled={disabled}
          onChange={(text) =>
            onChange({ ...value, [name]: isNumber ? text.replace(/\D/g, '').slice(0, longest) : text })
          }
        />
      ))}
      <AppText variant="small" tone="muted">
        Валюта: RUB
      </AppText>
    </>
  );
}

export const BankReview = ({ value }: { value: BankDetails }) => (
  <View style={{ gap: space.xs }}>
    {FIELDS.map(({ name, label }) => (
      <AppText key={name} selectable variant="small" tone="soft">
        {`${label}: ${value[name]}`}
      </AppText>
    ))}
  </View>
);
