import { useState } from 'react';
import type { ScheduleDayPage } from '@/coaching/clients/records/schedule';
import { scheduleDate, scheduleMinute, scheduleTime } from '@/coaching/clients/scheduleFormats';
import { useKeptForm } from '@/coaching/commands/useKeptForm';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { EditorInput } from '@/coaching/kit/EditorInput';
import { EditorRow } from '@/coaching/kit/EditorRow';
import { crypto } from '@/platform/crypto';
import { AppText } from '@/ui/AppText';
import { Body } from '@/ui/Body';
import { Notice } from '@/ui/Notice';
import { sheetPlace } from './sheetEntries';
import type { SheetSaving } from './sheetSaving';
import { typedTime } from './bookingTime';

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
  const { form, change } = useKeptForm(sheetPlace(owner, `hours ${day} ${hours.revision}`), {
    opens: scheduleTime(hours.opens),
    closes: scheduleTime(hours.closes),
    closed: hours.closed,
  });
  const [message, setMessage] = useState('');
  const notice = message || error;

  function enter(changes: Partial<typeof form>) {
    change(changes);
    setMessage('');
  }

  function save() {
    const opens = scheduleMinute(form.opens);
    const closes = scheduleMinute(form.closes);
    if (opens === null || closes === null || opens >= closes) {
      return setMessage('Начало рабочего дня должно быть раньше конца.');
    }
    const request_id = crypto.randomUuid();
    onSave({ request_id, base_revision: hours.revision, day, opens, closes, closed: form.closed });
  }

  return (
    <Body
      bottomInset={0}
      footer={
        <>
          {!!notice && <Notice kind="error" text={notice} />}
          <EditorAction
            variant="primary"
            label={saving ? 'Сохраняем…' : 'Сохранить часы'}
            busy={saving}
            disabled={busy}
            onPress={save}
          />
        </>
      }
    >
      <AppText variant="bodyStrong">{`${scheduleDate(day)} · ${timezone}`}</AppText>
      <AppText variant="small" tone="soft">
        Свободные промежутки рассчитываются внутри этих часов. Настройка относится только к выбранной дате.
      </AppText>
      <EditorRow>
        <EditorInput
          label="С · ЧЧ:ММ"
          numeric
          maxLength={5}
          value={form.opens}
          disabled={busy}
          onChange={(text) => enter({ opens: typedTime(text) })}
        />
        <EditorInput
          label="До · ЧЧ:ММ"
          numeric
          maxLength={5}
          value={form.closes}
          disabled={busy}
          onChange={(text) => enter({ closes: typedTime(text) })}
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
    </Body>
  );
}
