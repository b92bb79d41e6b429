import type { ComponentProps } from 'react';
import { StyleSheet } from 'react-native';
import { Card } from '@/ui/Card';
import { ListRow } from '@/ui/ListRow';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';

/** A row that stands by itself among a panel's fields. */
export function LinkCard({ icon, ...row }: ComponentProps<typeof ListRow>) {
  return (
    <Card variant="rail" contentStyle={styles.card}>
      <ListRow icon={useLargeText() ? undefined : icon} {...row} />
    </Card>
  );
}

const styles = StyleSheet.create({ card: { paddingVertical: space.xs, paddingHorizontal: space.md } });
