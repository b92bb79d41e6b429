/*
 * Lets a trainer change when one date opens and closes, or mark it as a day off. The hours of the
 * loaded page are turned into text for a kept form, edited as text, and parsed back to minutes
 * only on saving. A valid form goes to `onSave` as a command that carries the revision it was
 * based on, while an invalid one stays here with a message. What happens to the command, and the
 * `busy`, `saving` and `error` that come of it, belong to the parent.
 */
import { useState } from 'react';
import type { ScheduleDayPage } from '@/coaching/clients/records/schedule';
import { scheduleDate, scheduleMinute, scheduleTime } from '@/coaching/clients/scheduleFormats';
import { useKeptForm } from '@/coaching/commands/useKeptForm';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { EditorRow } from '@/coaching/kit/EditorRow';
import { crypto } from '@/platform/crypto';
import { AppText } from '@/ui/AppText';
import { sheetPlace } from './sheetEntries';
import { SheetForm, TimeInput } from './SheetForm';
import type { SheetSaving } from './sheetSaving';

interface ScheduleHoursEditorProps extends SheetSaving {
  owner: string;
  page: ScheduleDayPage;
}

/** The working hours of one date. */
export function ScheduleHoursEditor({
  owner,
  page: { day, timezone, hours },
  busy,
  saving,
  error,
  onSave,
}: ScheduleHoursEditorProps) {
  // The place names both the date and the revision of the hours, so a draft typed over one
  // revision isn't filed under the next.
  const { form, change } = useKeptForm(sheetPlace(owner, `hours ${day} ${hours.revision}`), {
    opens: scheduleTime(hours.opens),
    closes: scheduleTime(hours.closes),
    closed: hours.closed,
  });
  const [message, setMessage] = useState('');

  // The local message hides `error` in the notice, so it has to go as soon as anything is edited.
  function enter(changes: Partial<typeof form>) {
    change(changes);
    setMessage('');
  }

  function save() {
    const opens = scheduleMinute(form.opens);
    const closes = scheduleMinute(form.closes);
    // Both times must parse and be in order even for a day off: "09:00" and "18:00" pass as 540
    // and 1080, equal times don't.
    if (opens === null || closes === null || opens >= closes) {
      return setMessage('Начало рабочего дня должно быть раньше конца.');
    }
    const request_id = crypto.randomUuid();
    onSave({ request_id, base_revision: hours.revision, day, opens, closes, closed: form.closed });
  }

  return (
    <SheetForm
      notice={message || error}
      saveLabel="Сохранить часы"
      saving={saving}
      disabled={busy}
      onSave={save}
    >
      <AppText variant="bodyStrong">{`${scheduleDate(day)} · ${timezone}`}</AppText>
      <AppText variant="small" tone="soft">
        Свободные промежутки рассчитываются внутри этих часов. Настройка относится только к выбранной дате.
      </AppText>
      <EditorRow>
        <TimeInput
          label="С · ЧЧ:ММ"
          value={form.opens}
          disabled={busy}
          onChange={(opens) => enter({ opens })}
        />
        <TimeInput
          label="До · ЧЧ:ММ"
          value={form.closes}
          disabled={busy}
          onChange={(closes) => enter({ closes })}
        />
      </EditorRow>
      <EditorAction
        label={form.closed ? '✓ Выходной' : 'Отметить выходным'}
        disabled={busy}
        onPress={() => enter({ closed: !form.closed })}
      />
      <AppText variant="small" tone="muted">
        Если в дне есть записи, сначала перенесите или отмените их перед сокращением часов.
      </AppText>
    </SheetForm>
  );
}
