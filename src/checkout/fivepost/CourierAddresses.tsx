/*
 * Lists the member's saved addresses and lets one be chosen for door delivery. A resource keyed to
 * the user loads the list, and its state decides between the loading line, the rows and the error
 * with its retry. Both ways out carry the picker's params along: a tap on a row goes through
 * returnToItem with the address id, and the footer button opens the screen for a new address.
 */
import { router } from 'expo-router';
import { useMemo } from 'react';
import { refusalText } from '@/lib/failureText';
import { createResource } from '@/lib/resource';
import type { SupplyPickerOpenParams } from '@/supply/item/openParams';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { goBack } from '@/ui/goBack';
import { ListRow } from '@/ui/ListRow';
import { Loading } from '@/ui/Loading';
import { Notice } from '@/ui/Notice';
import { Screen } from '@/ui/Screen';
import { useResource } from '@/ui/useResource';
import { fetchDeliveryAddresses, type SavedDeliveryAddress } from '../address/deliveryAddressClient';
import { returnToItem } from '../pickup/returnToItem';

/**
 * Empty parts drop out together with their separator: a city 'Тверь' with no address line and the
 * code '170100' reads 'Тверь • 170100'.
 */
const lineOf = ({ city, address_line, postal_code }: SavedDeliveryAddress) =>
  [city, address_line, postal_code].filter(Boolean).join(' • ');

/** The member's own addresses, for the courier. */
export function CourierAddresses({ params }: { params: SupplyPickerOpenParams }) {
  const { returnProgramId, returnItemId, flavorMode, userId, city } = params;
  // The memo keeps one resource for as long as the user is the same. A new object on each render
  // would lose what has been loaded. Without a userId it answers with an empty list and sends no
  // request.
  const addresses = useMemo(
    () => createResource(async ({ signal }) => (userId ? fetchDeliveryAddresses(userId, signal) : [])),
    [userId],
  );
  const { state, reload } = useResource(addresses);
  // Loading and failure both count as an empty list here, so the rows can be mapped without a
  // check. Whatever must tell these cases apart has to look at state.kind.
  const known = state.kind === 'ready' ? state.value : [];

  // The return ids, flavour mode, user and city go along, so the next screen has the same item to
  // lead back to.
  const openCreateAddress = () =>
    router.push({
      pathname: '/supply/delivery-address',
      params: { returnProgramId, returnItemId, flavorMode, userId, city },
    });

  // The mode goes with the id, since an address chosen here is for delivery to the door.
  const chooseAddress = ({ address_id }: SavedDeliveryAddress) =>
    returnToItem(params, { selectedDeliveryMode: 'door', selectedAddressId: address_id });

  return (
    <Screen
      title="Доставка 5Post"
      subtitle="Выберите адрес для курьерской доставки 5Post."
      onBack={() => goBack('/supply')}
      footer={<Button icon="plus" label="Добавить адрес" onPress={openCreateAddress} />}
    >
      <Card title="Курьерская доставка">
        <AppText tone="muted">Выберите сохранённый адрес доставки или добавьте новый.</AppText>
        {known.map((address) => (
          <ListRow
            key={address.address_id}
            title={address.title || 'Адрес доставки'}
            subtitle={lineOf(address)}
            onPress={() => chooseAddress(address)}
          >
            {!!address.recipient_name && (
              <AppText variant="small" tone="muted">{`Получатель: ${address.recipient_name}`}</AppText>
            )}
          </ListRow>
        ))}
      </Card>
      {state.kind === 'loading' && <Loading text="Загрузка адресов…" />}
      {state.kind !== 'loading' && known.length === 0 && (
        <Notice
          title="Нет адресов"
          text="Сохранённых адресов пока нет. Следующим шагом подключим создание адреса прямо из приложения."
        />
      )}
      {state.kind === 'failed' && (
        <Notice
          kind="error"
          title="Ошибка"
          text={refusalText(state.error, 'Не удалось загрузить адреса')}
          action={{ label: 'Повторить', onPress: () => void reload() }}
        />
      )}
    </Screen>
  );
}
