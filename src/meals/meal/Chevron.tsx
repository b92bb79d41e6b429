/*
 * Draws a muted arrow: up when open, down when closed.
 */
import { Icon } from '@/ui/Icon';

export const Chevron = ({ open }: { open: boolean }) => (
  <Icon name={open ? 'chevron-up' : 'chevron-down'} tone="muted" />
);
