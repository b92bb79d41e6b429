/*
 * Lets the member fill in, send and repeat the weekly report. The typed figures, both photos and
 * the open state live in one form object, which the inputs change piece by piece. Saving turns
 * that form into a command through the panel's send, and a command that waits for its answer
 * replaces the inputs until it is settled. The page is read again after an attempt unless it has
 * failed, which also brings the next report day.
 */
import { AppText } from '@/ui/AppText';
import { BodyIllustration } from '@/ui/bodyMap/BodyIllustration';
import { Notice } from '@/ui/Notice';
import { ProgressPanel } from '@/ui/ProgressWorkspace';
import type { BodyPhotos } from '@/progress/photos/photoAnalysis';
import { PhotoCard, PhotoPair } from '@/progress/photos/PhotoCard';
import { PhotoGuide } from '@/progress/photos/PhotoGuide';
import { pickBodyPhoto } from '@/progress/photos/pickBodyPhoto';
import { EditorAction } from '../kit/EditorAction';
import { FormMessage } from './FormMessage';
import { HistoryEntry } from './HistoryEntry';
import {
  dayText,
  mappedValues,
  parseValues,
  type TypedValues,
  typedValuesOf,
  valuesText,
} from './measurementFields';
import { MeasurementInputs } from './MeasurementInputs';
import type { OwnFormProps } from './NativeMeasurementForm';
import { usePanelForm } from './usePanelForm';
import {
  deliverWeekly,
  type ReportedBody,
  uploadWeekly,
  type WeeklyReportCommand,
} from './weeklyReportDelivery';

/**
 * The photos are strings like the figures, and an empty one means that none is chosen.
 */
interface ReportForm extends TypedValues, BodyPhotos {
  isOpen: boolean;
}

/**
 * The sides are also the form's photo keys; "as const" keeps them literal, so that form[side] and
 * onPick(side) type-check.
 */
const SIDES = [
  { side: 'front', title: 'Фото спереди' },
  { side: 'side', title: 'Фото сбоку' },
] as const;

/**
 * In bytes, 7,340,032. The limit's text in pick names the same size in words, so the two have to
 * change together.
 */
const MOST_PHOTO_BYTES = 7 * 1024 * 1024;

/** The panel in which the member sends the week's report, on the day it is due. */
export function NativeWeeklyReportForm({ owner, data, retry, onSaved }: OwnFormProps) {
  // The fields start from the first known entry, or blank when there is none; the photos always
  // start unchosen.
  const { form, change, pending, isBusy, message, say, send } = usePanelForm<WeeklyReportCommand, ReportForm>(
    'report',
    deliverWeekly,
    owner,
    { ...typedValuesOf(data?.items[0]), front: '', side: '', isOpen: false },
  );
  const { next_report_day: nextDay = '', today = '' } = data ?? {};
  // Days written as year-month-day sort as text just as they do as dates: "2026-03-09" <=
  // "2026-03-11" holds. The blank checks are needed because an empty string sorts before any day
  // and would make the report due with no data. Today comes from the service's data, not from the
  // device's clock.
  const isDue = nextDay !== '' && today !== '' && nextDay <= today;
  const showsForm = isDue && form.isOpen && !pending;
  // A waiting command keeps its button even when no report is due, or it could not be sent again
  // from here.
  const hasAction = showsForm || pending !== null;

  async function pick(side: keyof BodyPhotos) {
    say('');
    // Problems with access or size go to the panel's one message line, which is why the title is
    // dropped.
    const photo = await pickBodyPhoto({
      noAccess: ['', 'Разрешите доступ к фотографиям.'],
      quality: 0.7,
      limit: { bytes: MOST_PHOTO_BYTES, text: 'Выберите фото размером до 7 МБ.' },
      tell: (_title, text) => say(text),
    });
    // Without a new photo, the one chosen before stays in the form.
    if (photo) change({ [side]: photo });
  }

  async function save() {
    // Also what was never touched: it must not follow a newer measurement while the report is on its way.
    if (!pending) change(form);
    // The figures are checked inside the callback, so a blank or zero field becomes the message of
    // this attempt and nothing is uploaded. With a command already waiting, that one is sent and
    // the form isn't read.
    const outcome = await send(() => uploadWeekly(owner, reportedBody(form), form));
    if (outcome !== 'failed') onSaved();
  }

  const label = isBusy ? 'Сохраняем отчёт…' : 'Сохранить недельный отчёт';
  // A waiting command either still holds its values, which are listed, or refers to photos and
  // figures that are already uploaded, which is told in words. The presence of "values" decides
  // between them.
  return (
    <ProgressPanel
      name="report"
      title="Недельный отчёт"
      footer={
        data &&
        hasAction && (
          <>
            <FormMessage text={message} />
            <EditorAction
              variant="primary"
              label={pending ? 'Повторить сохранение отчёта' : label}
              busy={isBusy}
              onPress={() => void save()}
            />
          </>
        )
      }
    >
      {!data && retry}
      {data && (
        <>
          <AppText variant="small" tone="muted">
            Вес и замеры можно сохранить без фото. Для фотосравнения добавьте оба ракурса. Тренер видит только
            разрешённые данные.
          </AppText>
          {!hasAction && !!message && <Notice text={message} />}
          {pending && (
            <HistoryEntry title="Отчёт ждёт подтверждения">
              <AppText variant="small" tone="soft">
                {'values' in pending
                  ? valuesText(pending.values)
                  : 'Фото и замеры уже загружены, второй раз они не отправятся.'}
              </AppText>
            </HistoryEntry>
          )}
          {!isDue && !pending && (
            <AppText variant="bodyStrong">
              {`Следующий отчёт: ${nextDay ? dayText(nextDay) : 'обновите историю'}`}
            </AppText>
          )}
          {isDue && !pending && (
            <EditorAction
              label={form.isOpen ? 'Свернуть отчёт' : 'Добавить недельный отчёт'}
              disabled={isBusy}
              onPress={() => change({ isOpen: !form.isOpen })}
            />
          )}
          {showsForm && <ReportInputs form={form} disabled={isBusy} onChange={change} onPick={pick} />}
        </>
      )}
    </ProgressPanel>
  );
}

interface ReportInputsProps {
  form: ReportForm;
  disabled: boolean;
  onChange: (changes: Partial<ReportForm>) => void;
  onPick: (side: keyof BodyPhotos) => Promise<void>;
}

function ReportInputs({ form, disabled, onChange, onPick }: ReportInputsProps) {
  // The hint about a lone photo compares the two as present or absent: front chosen and side empty
  // gives false !== true and shows it, while both or neither hides it.
  return (
    <>
      <BodyIllustration values={mappedValues(form)} />
      <MeasurementInputs values={form} disabled={disabled} onChange={onChange} />
      <PhotoPair>
        {SIDES.map(({ side, title }) => (
          <PhotoCard
            key={side}
            title={title}
            hint={form[side] ? 'Выбрано · заменить' : 'Выбрать из галереи'}
            photo={form[side]}
            disabled={disabled}
            onPress={() => void onPick(side)}
          >
            <PhotoGuide side={side} />
          </PhotoCard>
        ))}
      </PhotoPair>
      {!form.front !== !form.side && (
        <AppText variant="small" tone="muted">
          Одно фото не отправится: добавьте второй ракурс.
        </AppText>
      )}
    </>
  );
}

/**
 * Turns "61,5" into 61.5 and throws unless each figure is there, since a report, unlike a
 * measurement, can't have gaps. The error's text is what the member reads.
 */
function reportedBody(typed: TypedValues): ReportedBody {
  const values = parseValues(typed);
  if (!isWhole(values)) throw new Error('Заполните все замеры положительными числами.');
  return values;
}

/**
 * Null stands for a blank field and NaN for text that is no number; NaN > 0 is false, so it fails
 * along with zero and negative figures.
 */
const isWhole = (values: ReturnType<typeof parseValues>): values is ReportedBody =>
  Object.values(values).every((value) => value !== null && value > 0);
