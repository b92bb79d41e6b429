import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { TextField, type TextFieldProps } from '@/ui/TextField';
import { formOf } from './cabinetData';
import type { CabinetProps } from './cabinetProps';
import { type EditedField, hintsOf } from './memberForm';
import type { EditedFields } from './useEditedFields';

/** The browser's word, which React Native translates for Android although its types don't list it. */
const BIRTHDAY = 'bday' as TextFieldProps['autoComplete'];

export function EditForm({ cabinet: { editing }, state, fields }: CabinetProps & { fields: EditedFields }) {
  const form = formOf(state);
  const hints = hintsOf(form);
  const field = (name: EditedField) => ({
    ...fields(name),
    value: form[name],
    error: hints[name],
    // What is typed during a save would be neither sent nor kept.
    readOnly: state.busy === 'profile',
    onChangeText: (text: string) => editing.type({ [name]: text }),
  });

  return (
    <>
      <Card title="Редактирование данных профиля">
        <TextField
          {...field('fullName')}
          label="ФИО"
          placeholder="Иванов Иван Иванович"
          autoCapitalize="words"
          autoComplete="name"
          autoFocus
        />
        <TextField
          {...field('birthDate')}
          label="Дата рождения"
          placeholder="ДД.ММ.ГГГГ"
          hint={
            form.isBirthDateGuessed && form.birthDate
              ? 'Рассчитана по возрасту. Введите точную дату.'
              : undefined
          }
          inputMode="numeric"
          autoComplete={BIRTHDAY}
          onChangeText={editing.typeBirthDate}
        />
        <TextField
          {...field('email')}
          label="E-mail"
          placeholder="name@mail.example"
          inputMode="email"
          autoCapitalize="none"
          autoComplete="email"
        />
        <TextField
          {...field('addressLine')}
          label="Адрес"
          placeholder="Улица, дом, квартира"
          autoComplete="street-address"
        />
        <TextField {...field('city')} label="Город" placeholder="Город" />
        <TextField
          {...field('postalCode')}
          label="Индекс"
          placeholder="Индекс"
          inputMode="numeric"
          autoComplete="postal-code"
        />
        <TextField {...field('country')} label="Страна" placeholder="Страна" autoComplete="country" />
      </Card>
      <Button
        variant="secondary"
        label="Закрыть редактирование"
        disabled={!!state.busy}
        onPress={editing.stopEditing}
      />
    </>
  );
}
