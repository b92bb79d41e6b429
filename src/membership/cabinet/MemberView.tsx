import { router } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Divider } from '@/ui/Divider';
import { ListRow } from '@/ui/ListRow';
import { Tappable } from '@/ui/Tappable';
import { space } from '@/ui/theme';
import { InfoRow } from '../InfoRow';
import { type CabinetState, isPersonUnknown, storedFormOf } from './cabinetData';
import { isCompletePhone } from './cabinetPhone';
import type { CabinetProps } from './cabinetProps';
import { EditForm } from './EditForm';
import { MemberPhoneCard } from './PhoneCard';
import { Section } from './Section';
import { useEditedFields } from './useEditedFields';

export function MemberView(props: CabinetProps) {
  const { cabinet, state } = props;
  const fields = useEditedFields(props);
  return (
    <>
      {state.editing && <MemberPhoneCard {...props} fields={fields} />}
      {(state.loading || !isPersonUnknown(state)) && <ProfileCard state={state} />}
      {state.editing && <EditForm {...props} fields={fields} />}
      <Section title="Управление" subtitle="Короткие действия">
        <View>
          <ListRow
            icon="account-edit-outline"
            title="Данные"
            subtitle="Редактировать профиль"
            onPress={cabinet.editing.startEditing}
          />
          {state.record?.available_actions.can_open_notifications && (
            <ListRow
              icon="bell-outline"
              title="Уведомления"
              subtitle="Официальные сообщения"
              onPress={() => router.push('/membership/notifications')}
            />
          )}
        </View>
        <SystemActions {...props} />
      </Section>
    </>
  );
}

/** What is stored, not what is being typed. While it loads, the rows keep its place. */
function ProfileCard({ state }: { state: CabinetState }) {
  const { record, loading } = state;
  const known = storedFormOf(state);
  const phone = record?.profile.phone || (isCompletePhone(known.phone) ? known.phone : '');
  const phoneStatus = record?.profile.phone_verified ? 'подтверждён' : 'не подтверждён';
  const rows = {
    ФИО: known.fullName,
    'Дата рождения': known.birthDate,
    Телефон: phone,
    'Статус телефона': phoneStatus,
    'E-mail': known.email,
    Город: [known.city, known.country].filter(Boolean).join(', '),
    Адрес: known.correspondenceAddress,
  };
  return (
    <Section
      title="Данные профиля"
      subtitle={loading ? 'Загружаем данные профиля…' : known.fullName || 'Профиль пайщика'}
    >
      {Object.entries(rows).map(([label, value]) => (
        <InfoRow key={label} label={label} value={loading ? '…' : value} />
      ))}
    </Section>
  );
}

function SystemActions({ cabinet: { leaving }, state: { busy } }: CabinetProps) {
  const [open, setOpen] = useState(false);
  return (
    <View style={styles.actions}>
      <Divider />
      <Tappable aria-expanded={open} style={styles.toggle} onPress={() => setOpen(!open)}>
        <AppText tone="soft">Системные действия</AppText>
        <AppText variant="smallStrong" tone="accent">
          {open ? 'Скрыть' : 'Открыть'}
        </AppText>
      </Tappable>
      {open && (
        <>
          <Button
            variant="danger"
            label={busy === 'closing' ? 'Закрываем членство...' : 'Закрыть членство'}
            disabled={!!busy}
            onPress={leaving.closeMembership}
          />
          <Button
            variant="danger"
            label={busy === 'deletion' ? 'Удаляем профиль…' : 'Удалить профиль'}
            disabled={!!busy}
            onPress={leaving.confirmProfileDeletion}
          />
        </>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  actions: { gap: space.sm },
  toggle: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    alignContent: 'center',
    justifyContent: 'space-between',
    columnGap: space.md,
  },
});
