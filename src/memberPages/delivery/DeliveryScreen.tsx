/*
 * Lists the member's parcels as cards under a search field, status and period chips and an order
 * button. The rows sit in one resource made outside the component, while the filters are screen
 * state bound to the visit in which they were chosen. A changed filter passes through a deferred
 * copy, and visibleShipments then picks and sorts the loaded rows again without a new request.
 * Coming back to the app empties the rows and loads them anew, provided the screen is in view.
 */
import { useIsFocused, useRoute } from 'expo-router';
import { useDeferredValue, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { clock } from '@/lib/clock';
import { Button } from '@/ui/Button';
import { SearchField } from '@/ui/SearchField';
import { space } from '@/ui/theme';
import { useOnForeground } from '@/ui/useOnForeground';
import { FilterChips } from '../FilterChips';
import { createMemberRows } from '../memberRows';
import { MemberRowsScreen } from '../MemberRowsScreen';
import { readShipment } from './shipment';
import { ShipmentCard } from './ShipmentCard';
import { type ShipmentFilters, visibleShipments } from './visibleShipments';

const shipments = createMemberRows('shipments', readShipment);

/**
 * The values are groups of getShipmentStatusGroup. Its fourth group, 'other', has no chip, so such
 * a parcel is seen under 'all' alone.
 */
const STATUSES = [
  { value: 'all', label: 'Все' },
  { value: 'paid', label: 'Оплачено' },
  { value: 'shipped', label: 'Отправлено' },
  { value: 'completed', label: 'Вручено' },
] as const;

const PERIODS = [
  { value: 'all', label: 'Всё время' },
  { value: '30d', label: '30 дней' },
  { value: '90d', label: '90 дней' },
] as const;

const NO_FILTERS: ShipmentFilters = { status: 'all', period: 'all', order: 'newest', search: '' };

export function DeliveryScreen() {
  // The screen stays in its tab when it is left, and an earlier search would hide the order that has just been paid.
  // Opened anew it has new params, though empty ones. Whoever comes back to it finds their search.
  const { params: visit } = useRoute();
  const [chosen, choose] = useState({ visit, filters: NO_FILTERS });
  // The params are compared by identity. On a new visit the old choice is passed over in that very
  // render, with no effect to reset it.
  const filters = chosen.visit === visit ? chosen.filters : NO_FILTERS;
  // The member may be back from the carrier's page.
  const isInView = useIsFocused();
  useOnForeground(() => {
    if (!isInView) return;
    // Emptied first, so that rows from before the pause are not left standing if the load fails.
    shipments.empty();
    void shipments.load();
  });
  // Typing goes on while a long list is drawn anew.
  const applied = useDeferredValue(filters);
  // Builds on the filters in force and not on chosen.filters, or the first letter typed in a new
  // visit would bring back the last visit's chips.
  const set = (changed: Partial<ShipmentFilters>) => choose({ visit, filters: { ...filters, ...changed } });

  return (
    <MemberRowsScreen
      title="Доставка"
      subtitle="Треки, статусы и движение отправлений"
      rows={shipments}
      loading="Загружаем отправления..."
      failure="Не удалось загрузить раздел"
      empty={{
        icon: 'truck-delivery-outline',
        title: 'Отправлений пока нет',
        text: 'Когда появится логистика по модулю, здесь будут трек-номер и статус.',
      }}
      filters={
        <View style={styles.filters}>
          <SearchField
            label="Поиск"
            placeholder="Поиск по товару, модулю или треку"
            value={filters.search}
            onChangeText={(search) => set({ search })}
          />
          <FilterChips
            label="Статус"
            options={STATUSES}
            selected={filters.status}
            onPress={(status) => set({ status })}
          />
          <FilterChips
            label="Период"
            options={PERIODS}
            selected={filters.period}
            onPress={(period) => set({ period })}
          >
            <Button
              variant="quiet"
              compact
              style={styles.order}
              label={filters.order === 'newest' ? 'Новые сначала' : 'Старые сначала'}
              onPress={() => set({ order: filters.order === 'newest' ? 'oldest' : 'newest' })}
            />
          </FilterChips>
        </View>
      }
      select={(all) => visibleShipments(all, applied, clock.now())}
      card={(shipment) => <ShipmentCard shipment={shipment} />}
      canPull
    />
  );
}

const styles = StyleSheet.create({
  filters: { gap: space.xs },
  order: { paddingHorizontal: space.xs },
});
