import type { ComponentProps } from 'react';
import { StyleSheet } from 'react-native';
import { Card } from '@/ui/Card';
import { ListRow } from '@/ui/ListRow';
import { space } from '@/ui/theme';

/** A row that stands by itself among a panel's fields. */
export function LinkCard(row: ComponentProps<typeof ListRow>) {
  return (
    <Card variant="rail" contentStyle={styles.card}>
      <ListRow {...row} />
    </Card>
  );
}

const styles = StyleSheet.create({ card: { paddingVertical: space.xs, paddingHorizontal: space.md } });
