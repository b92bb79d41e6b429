import type { ReactNode } from 'react';
import { Sheet } from '@/ui/Sheet';

interface ScheduleSheetProps {
  open: boolean;
  title: string;
  /** At full height, for content that grows and shrinks. */
  tall?: boolean;
  onClose: () => void;
  /** A `Body`, which brings its own footer. It stays as it was while the sheet slides away. */
  children: ReactNode;
}

/** Everything that is done in the calendar is done here. A tap beside it loses nothing. */
export const ScheduleSheet = (sheet: ScheduleSheetProps) => (
  <Sheet inertBackdrop scroll={false} closeLabel="Закрыть панель расписания" {...sheet} />
);
