/*
 * Draws a labelled row that holds its own open flag, starts closed and flips at each press. The
 * children are mounted only while it is open, so any state inside them is lost when it closes.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { space } from '@/ui/theme';

/**
 * Shows the current state and keeps none: Fold passes its own flag down.
 */
export const Chevron = ({ open }: { open: boolean }) => (
  <Icon name={open ? 'chevron-up' : 'chevron-down'} tone="muted" />
);

/** A row that shows what is under it on request. */
export function Fold({ label, children }: { label: string; children: ReactNode }) {
  // Private to this row, so neighbouring folds open and close independently.
  const [open, setOpen] = useState(false);
  return (
    <>
      <Tappable aria-label={label} aria-expanded={open} style={styles.row} onPress={() => setOpen(!open)}>
        <AppText variant="smallStrong" tone="accent" style={styles.label}>
          {label}
        </AppText>
        <Chevron open={open} />
      </Tappable>
      {open && children}
    </>
  );
}

const styles = StyleSheet.create({
  // Its touch area reaches into the gaps around it.
  row: { flexDirection: 'row', alignItems: 'center', gap: space.sm, marginVertical: -space.sm },
  label: { flex: 1, paddingVertical: space.md },
});
