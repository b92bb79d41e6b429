import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { TextField, type TextFieldProps } from '@/ui/TextField';
import { formOf } from './cabinetData';
import { isCompletePhone } from './cabinetPhone';
import type { CabinetProps } from './cabinetProps';
import { Section } from './Section';
import type { EditedFields } from './useEditedFields';

function PhoneField({
  cabinet,
  state,
  ...field
}: CabinetProps & Partial<TextFieldProps> & { label: string }) {
  // The mask bounds the length. A `maxLength` would cut what is pasted after the field's own "+7".
  return (
    <TextField
      value={formOf(state).phone}
      placeholder="+7 (999) 123-45-67"
      inputMode="tel"
      autoComplete="tel"
      onChangeText={cabinet.editing.typePhone}
      {...field}
    />
  );
}

export function MemberPhoneCard({ cabinet, state, fields }: CabinetProps & { fields: EditedFields }) {
  const { changingPhone, busy } = state;
  return (
    <Section
      title="Контактный телефон"
      subtitle="Здесь можно изменить номер телефона и при необходимости заново пройти подтверждение."
    >
      <PhoneField
        {...fields('phone')}
        cabinet={cabinet}
        state={state}
        label={changingPhone ? 'Новый телефон' : 'Контактный телефон'}
        readOnly={!!busy}
      />
      <AppText variant="small" tone={changingPhone ? 'warning' : 'success'}>
        {changingPhone ? 'Номер изменён, но не подтверждён' : 'Контактный номер можно изменить без SMS'}
      </AppText>
      <Button
        variant="secondary"
        label="Сохранить телефон"
        busy={busy === 'phone'}
        disabled={!!busy || !isCompletePhone(formOf(state).phone)}
        onPress={cabinet.editing.saveMemberPhone}
      />
      <Button
        variant="quiet"
        label="Отменить редактирование"
        disabled={!!busy}
        onPress={cabinet.editing.stopEditing}
      />
    </Section>
  );
}

/** Has no save of its own: the number goes with the application. */
export function ApplicantPhoneCard({ cabinet, state }: CabinetProps) {
  const isConfirmed = !!state.status?.user.phone_verified && !state.changingPhone;
  return (
    <Section
      title="Контактный телефон"
      subtitle="Укажите номер телефона. Подтверждение не требуется для подачи заявки."
    >
      <PhoneField
        cabinet={cabinet}
        state={state}
        label={isConfirmed ? 'Подтверждённый телефон' : 'Телефон'}
        readOnly={isConfirmed || state.loading}
      />
      <AppText variant="small" tone={isConfirmed ? 'success' : 'warning'}>
        {isConfirmed ? 'Телефон подтверждён' : 'Телефон можно указать без подтверждения'}
      </AppText>
      {isConfirmed && (
        <Button
          variant="secondary"
          label="Изменить номер"
          disabled={!!state.busy}
          onPress={cabinet.editing.startPhoneChange}
        />
      )}
    </Section>
  );
}
