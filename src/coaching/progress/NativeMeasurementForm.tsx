import { type ReactNode, useState } from 'react';
import type { LocalDay } from '@/lib/localDay';
import { crypto } from '@/platform/crypto';
import { AppText } from '@/ui/AppText';
import { Notice } from '@/ui/Notice';
import { useToday } from '@/ui/useToday';
import type { MeasurementCommand } from '../clients/createWorkoutClient';
import type { WardProgressDetail } from '../clients/records/wardProgress';
import { EditorAction } from '../kit/EditorAction';
import { TrainingCalendar } from '../kit/TrainingCalendar';
import { BodyPanel } from './BodyPanel';
import { FormMessage } from './FormMessage';
import { deliverMeasurement } from './measurementDelivery';
import {
  latestValues,
  measurementFields,
  NOTHING_TYPED,
  parseValues,
  type TypedValues,
  typedValuesOf,
} from './measurementFields';
import { MeasurementInputs } from './MeasurementInputs';
import { usePanelForm } from './usePanelForm';

interface MeasurementForm extends TypedValues {
  day: LocalDay;
}

export interface OwnFormProps {
  /** The member, who is the ward. */
  owner: string;
  /** Null while it is read again. */
  data: WardProgressDetail | null;
  /** Stands in the panel when there is no data because reading it has failed. */
  retry: ReactNode;
  /** What is shown is no longer all there is. */
  onSaved: () => void;
}

/** The panel of measurements for the member themselves, who can add one. */
export function NativeMeasurementForm({ owner, data, retry, onSaved }: OwnFormProps) {
  const [isOpen, setOpen] = useState(false);
  const today = useToday();
  const { form, change, pending, isBusy, message, say, send } = usePanelForm<
    MeasurementCommand,
    MeasurementForm
  >('body', deliverMeasurement, owner, { day: today, ...NOTHING_TYPED });
  const shown = pending
    ? { day: pending.measurement_day as LocalDay, ...typedValuesOf(pending.values) }
    : form;
  const isLocked = isBusy || pending !== null;
  const isBlank = measurementFields.every(({ field }) => !shown[field].trim());

  /** With its day: what was typed before midnight is of then. */
  const enter = (values: Partial<TypedValues>) => change({ day: form.day, ...values });

  async function save() {
    const values = parseValues(shown);
    if (Object.values(values).some(Number.isNaN)) return say('Проверьте числовые значения.');
    // Should the service refuse what had waited, it can still be put right.
    change(shown);
    setOpen(true);
    const earlier = data?.items.find(({ kind, date }) => kind === 'measurement' && date === shown.day);
    const outcome = await send(async () => ({
      request_id: crypto.randomUuid(),
      measurement_day: shown.day,
      base_revision: earlier?.revision ?? 0,
      // There is one entry a day: the tape in the evening must not erase the scales of the morning.
      values: latestValues([values, ...(earlier ? [earlier] : [])]),
    }));
    if (outcome === 'saved') setOpen(false);
    if (outcome !== 'failed') onSaved();
  }

  const showsForm = isOpen || pending !== null;
  return (
    <BodyPanel
      data={data}
      retry={retry}
      footer={
        showsForm && (
          <>
            <FormMessage text={message} />
            <EditorAction
              variant="primary"
              label={pending ? 'Повторить сохранение' : 'Сохранить замер'}
              busy={isBusy}
              disabled={!pending && (isBlank || shown.day > today)}
              onPress={() => void save()}
            />
          </>
        )
      }
    >
      {!pending && (
        <EditorAction
          label={isOpen ? 'Закрыть форму' : '＋ Добавить замер'}
          disabled={isBusy}
          onPress={() => {
            say('');
            setOpen(!isOpen);
          }}
        />
      )}
      {!showsForm && !!message && <Notice text={message} />}
      {showsForm && (
        <>
          <AppText variant="subheading" role="heading" aria-level={2}>
            Добавить замер
          </AppText>
          <TrainingCalendar value={shown.day} onChange={(day) => change({ day })} disabled={isLocked} />
          <AppText variant="small" tone="muted">
            {pending
              ? 'Этот замер ещё не подтверждён. Новый можно добавить после него.'
              : 'Обычный замер не заменяет недельный фотоотчёт. Можно заполнить только нужные поля.'}
          </AppText>
          <MeasurementInputs values={shown} disabled={isLocked} onChange={enter} />
        </>
      )}
    </BodyPanel>
  );
}
