import { useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { EmptyState } from '@/ui/EmptyState';
import { Loading } from '@/ui/Loading';
import { space } from '@/ui/theme';
import type { ShoppingList } from '../list/createShoppingList';

/** What stands in place of the rows. */
export function NoProducts({ list }: { list: ShoppingList }) {
  const { list: week, isLoading, loadError } = useSyncExternalStore(list.subscribe, list.get);
  const hasList = week !== null;
  if (!hasList && isLoading) return <Loading text="Собираю закупку недели" />;
  return (
    <View style={styles.place}>
      <Card contentStyle={styles.card}>
        {!hasList && loadError ? (
          <EmptyState icon="cloud-alert-outline" title="Закупка не загрузилась" text={loadError}>
            <Button variant="secondary" icon="refresh" label="Обновить" onPress={() => void list.reload()} />
          </EmptyState>
        ) : (
          <EmptyState icon="basket-outline" title="Список пуст" text="По текущему фильтру продуктов нет." />
        )}
      </Card>
    </View>
  );
}

const styles = StyleSheet.create({ place: { paddingTop: space.lg }, card: { paddingVertical: 0 } });
