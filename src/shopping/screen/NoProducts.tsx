import { StyleSheet, View } from 'react-native';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { EmptyState } from '@/ui/EmptyState';
import { Loading } from '@/ui/Loading';
import { space } from '@/ui/theme';

interface NoProductsProps {
  hasList: boolean;
  isLoading: boolean;
  loadError: string;
  onReload: () => void;
}

/** What stands in place of the rows. */
export function NoProducts({ hasList, isLoading, loadError, onReload }: NoProductsProps) {
  if (!hasList && isLoading) return <Loading text="Собираю закупку недели" />;
  return (
    <View style={styles.place}>
      <Card contentStyle={styles.card}>
        {!hasList && loadError ? (
          <EmptyState icon="cloud-alert-outline" title="Закупка не загрузилась" text={loadError}>
            <Button variant="secondary" icon="refresh" label="Обновить" onPress={onReload} />
          </EmptyState>
        ) : (
          <EmptyState icon="basket-outline" title="Список пуст" text="По текущему фильтру продуктов нет." />
        )}
      </Card>
    </View>
  );
}

const styles = StyleSheet.create({ place: { paddingTop: space.lg }, card: { paddingVertical: 0 } });
