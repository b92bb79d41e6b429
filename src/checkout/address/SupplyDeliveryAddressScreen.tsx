/*
 * Shows the form for a new courier address and makes the saved address the delivery choice. FIELDS
 * drives the inputs, their order and the names in the form state. Pressing save checks the
 * required values first, then usePickupChoice runs the pick, which posts the address and answers
 * with its id and the door mode.
 */
import { useState } from 'react';
import type { Address } from '@/lib/addressValues';
import { recordOf } from '@/lib/profile/profileRecord';
import { alerts } from '@/platform/alerts';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { goBack } from '@/ui/goBack';
import { Screen } from '@/ui/Screen';
import { TextField, type TextFieldProps } from '@/ui/TextField';
import { useFieldChain } from '@/ui/useFieldChain';
import { readPickerParams } from '../pickup/pickerParams';
import { usePickupChoice } from '../pickup/usePickupChoice';
import { saveDeliveryAddress } from './deliveryAddressClient';

/**
 * The order of the keys is the order on the screen and in the field chain. The keys are also the
 * property names that save reads, and satisfies keeps them as literal types for FieldName.
 */
const FIELDS = {
  title: { label: 'Название', placeholder: 'Дом, Работа, Склад' },
  country: { label: 'Страна', placeholder: 'RU', autoComplete: 'country', autoCapitalize: 'characters' },
  region: { label: 'Регион', placeholder: 'Область, край, республика' },
  city: { label: 'Город', placeholder: 'Например, Новосибирск' },
  postal_code: {
    label: 'Индекс',
    placeholder: '630000',
    inputMode: 'numeric',
    autoComplete: 'postal-code',
  },
  address_line: {
    label: 'Адрес',
    placeholder: 'Улица, дом, квартира',
    autoComplete: 'street-address',
  },
  recipient_name: { label: 'Получатель', placeholder: 'ФИО', autoComplete: 'name', autoCapitalize: 'words' },
  recipient_phone: { label: 'Телефон', placeholder: '+79990000000', inputMode: 'tel', autoComplete: 'tel' },
} satisfies Record<string, TextFieldProps>;

type FieldName = keyof typeof FIELDS;
/**
 * Object.keys is typed as plain strings; the cast holds because FIELDS is a fixed literal.
 */
const NAMES = Object.keys(FIELDS) as FieldName[];

async function save(userId: string, form: Record<FieldName, string>) {
  // Trimming comes before the fallbacks, so a region of blanks is sent as null and a country of
  // blanks as RU. City and address line have no fallback, as handleSave has already refused blank
  // ones.
  const typed = recordOf(NAMES, (name) => form[name].trim());
  const selectedAddressId = await saveDeliveryAddress(userId, {
    title: typed.title || 'Адрес доставки',
    country: typed.country || 'RU',
    region: typed.region || null,
    city: typed.city,
    postal_code: typed.postal_code || null,
    address_line: typed.address_line,
    recipient_name: typed.recipient_name || null,
    recipient_phone: typed.recipient_phone || null,
    is_default: false,
  });
  return { selectedDeliveryMode: 'door', selectedAddressId } as const;
}

/** A new address for the courier. The item gets it as soon as it is saved. */
export function SupplyDeliveryAddressScreen({ address }: { address: Address }) {
  const params = readPickerParams(address);
  // The later spread overrides the blanks. This runs for the first render only, so a later change
  // of the params does not overwrite what was typed.
  const [form, setForm] = useState(() => ({
    ...recordOf(NAMES, () => ''),
    ...{ title: 'Дом', country: 'RU', city: params.city },
  }));
  const { choosing: saving, choosePoint: saveAndReturn } = usePickupChoice({
    params,
    // The point handed to the pick is ignored, which is why handleSave passes null; the address
    // comes from the form.
    pick: () => save(params.userId, form),
    failure: { title: 'Не удалось сохранить адрес', text: 'Не удалось сохранить адрес доставки' },
  });
  const field = useFieldChain(NAMES, handleSave);

  function handleSave() {
    // The first failing check gives the message: with no user and no city, only the missing user
    // is reported. If all pass, the value is false and the save starts.
    const missing =
      (!params.userId && 'Не передан userId') ||
      (!form.city.trim() && 'Введите город') ||
      (!form.address_line.trim() && 'Введите адрес');
    if (missing) alerts.show('Ошибка', missing);
    else void saveAndReturn(null);
  }

  // Each input updates the form from its latest state, so two fields changed at once, as autofill
  // may do, both keep their text. The props from the field chain are spread last and win over
  // those of FIELDS.
  return (
    <Screen
      title="Новый адрес доставки"
      subtitle="Заполните адрес для курьерской доставки 5Post."
      onBack={() => goBack('/supply')}
      footer={<Button label="Сохранить адрес" busy={saving} onPress={handleSave} />}
    >
      <Card>
        {NAMES.map((name) => (
          <TextField
            key={name}
            value={form[name]}
            onChangeText={(text) => setForm((typed) => ({ ...typed, [name]: text }))}
            {...FIELDS[name]}
            {...field(name)}
          />
        ))}
      </Card>
    </Screen>
  );
}
