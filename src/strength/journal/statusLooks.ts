/*
 * Gives each journal status its mark, colour and Russian word; the Record type turns a status
 * without a look into a compile error.
 */
import type { JournalStatus } from './journalFormats';

export const STATUS_LOOKS: Record<JournalStatus, { mark: string; color: string; word: string }> = {
  done: { mark: '✓', color: '#63cea3', word: 'тренировался' },
  planned: { mark: '•', color: '#ecd7a0', word: 'назначено' },
  rest: { mark: '—', color: '#777e87', word: 'отдых' },
  skipped: { mark: '×', color: '#c39b8d', word: 'пропуск' },
};
