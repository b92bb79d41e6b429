import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { ListRow } from '@/ui/ListRow';
import { space, surfaces } from '@/ui/theme';

interface PickupPointRowProps {
  /** Given back on a press, so that one function serves every row. */
  id: string;
  title: string;
  address: string;
  /** How to find it. */
  description?: string;
  /** What kind of place it is. */
  kind?: string;
  code?: string;
  /** At the right, such as how far away it is. */
  badge?: string;
  selected: boolean;
  /** Others are on their way to take its place. It can still be selected. */
  outdated?: boolean;
  onSelect: (id: string) => void;
}

/** A pickup point in a picker's list. */
export const PickupPointRow = memo(function PickupPointRow({
  id,
  title,
  address,
  description,
  kind,
  code,
  badge,
  selected,
  outdated,
  onSelect,
}: PickupPointRowProps) {
  return (
    <View style={outdated && styles.outdated}>
      <ListRow title={title} value={badge} selected={selected} onPress={() => onSelect(id)}>
        <AppText variant="small" tone="soft">
          {address}
        </AppText>
        {!!description && (
          <AppText variant="small" tone="muted">
            {description}
          </AppText>
        )}
        {(!!kind || !!code) && (
          <View style={styles.facts}>
            {!!kind && (
              <AppText variant="meta" tone="accentSoft" style={styles.kind}>
                {kind}
              </AppText>
            )}
            {!!code && (
              <AppText variant="meta" tone="muted">
                {code}
              </AppText>
            )}
          </View>
        )}
      </ListRow>
    </View>
  );
});

const styles = StyleSheet.create({
  outdated: { opacity: 0.55 },
  facts: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: space.sm,
    paddingTop: space.xs,
  },
  kind: {
    paddingHorizontal: space.sm,
    paddingVertical: space.xxs,
    borderRadius: space.sm,
    backgroundColor: surfaces.control,
  },
});
