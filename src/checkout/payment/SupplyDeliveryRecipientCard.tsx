import { useEffect, useState, useSyncExternalStore } from 'react';
import { Keyboard } from 'react-native';
import { Card } from '@/ui/Card';
import { TextField } from '@/ui/TextField';
import { useFieldChain } from '@/ui/useFieldChain';
import { useLatest } from '@/ui/useLatest';
import { createRecipientForm, type InitialRecipient } from './createRecipientForm';
import type { TypedRecipient } from './deliveryRecipient';

interface SupplyDeliveryRecipientCardProps extends InitialRecipient {
  disabled?: boolean;
  /** Told of both texts when the card appears and after every change. */
  onChange: (recipient: TypedRecipient) => void;
}

/** Give it the order's id as its `key`: the initial values count once. */
export function SupplyDeliveryRecipientCard({
  initialFullName,
  initialPhone,
  disabled,
  onChange,
}: SupplyDeliveryRecipientCardProps) {
  const [form] = useState(() => createRecipientForm({ initialFullName, initialPhone }));
  const recipient = useSyncExternalStore(form.subscribe, form.get);
  const field = useFieldChain(['name', 'phone'], Keyboard.dismiss);
  const report = useLatest(onChange);

  useEffect(() => void form.loadDefaults(), [form]);
  useEffect(() => report(recipient), [report, recipient]);

  return (
    <Card title="Информация для доставки">
      <TextField
        {...field('name')}
        label="ФИО получателя"
        placeholder="Фамилия Имя Отчество"
        value={recipient.fullName}
        onChangeText={form.typeFullName}
        readOnly={disabled}
        maxLength={200}
        autoCapitalize="words"
        autoComplete="name"
        autoCorrect={false}
      />
      {/* The mask bounds the length. A `maxLength` would cut what is pasted after the field's own "+7". */}
      <TextField
        {...field('phone')}
        label="Номер телефона получателя"
        placeholder="+7 999 000-00-00"
        hint="По умолчанию используются данные профиля. Здесь можно указать другого получателя только для этого заказа."
        value={recipient.phone}
        onChangeText={form.typePhone}
        readOnly={disabled}
        inputMode="tel"
        autoComplete="tel"
      />
    </Card>
  );
}
