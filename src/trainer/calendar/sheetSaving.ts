import type { ScheduleCommand } from '@/coaching/clients/createScheduleClient';

/** What the panel gives each of its sheets. */
export interface SheetSaving {
  /** Nothing can be changed: a save runs, or an earlier one has no answer yet. */
  busy: boolean;
  saving: boolean;
  /** How the last save failed. */
  error: string;
  /** Closes the sheet once the service has confirmed it. */
  onSave: (command: ScheduleCommand) => void;
}
