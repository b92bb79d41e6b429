import type { ComponentProps } from 'react';
import { StyleSheet } from 'react-native';
import { Button } from '@/ui/Button';
import type { GroupPanelState } from './createGroupPanel';

type Busy = GroupPanelState['busy'];

interface GroupButtonProps extends Omit<ComponentProps<typeof Button>, 'busy'> {
  action: NonNullable<Busy>;
  busy: Busy;
}

/** Waits while any action of the panel runs, and spins while its own does. */
export function GroupButton({ action, busy, style, ...button }: GroupButtonProps) {
  return (
    <Button busy={busy === action} disabled={!!busy} style={[style, !!busy && styles.waiting]} {...button} />
  );
}

const styles = StyleSheet.create({ waiting: { opacity: 0.52 } });
