import { memo } from 'react';
import { AppText } from '@/ui/AppText';
import { ListRow } from '@/ui/ListRow';

interface PickupPointRowProps {
  /** Given back on a press, so that one function serves every row. */
  id: string;
  title: string;
  /** What kind of place it is, or how far away. */
  badge: string;
  address: string;
  /** How to find it. */
  description?: string;
  code?: string;
  selected: boolean;
  onSelect: (id: string) => void;
}

/** A pickup point in a picker's list. */
export const PickupPointRow = memo(function PickupPointRow({
  id,
  title,
  badge,
  address,
  description,
  code,
  selected,
  onSelect,
}: PickupPointRowProps) {
  return (
    <ListRow title={title} value={badge} selected={selected} onPress={() => onSelect(id)}>
      <AppText variant="small" tone="soft">
        {address}
      </AppText>
      {!!description && (
        <AppText variant="small" tone="muted">
          {description}
        </AppText>
      )}
      {!!code && (
        <AppText variant="meta" tone="muted">
          {code}
        </AppText>
      )}
    </ListRow>
  );
});
