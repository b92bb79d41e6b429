/*
 * Shows one ward's progress as a workspace fed by a single day card. The card's reader asks the
 * service, and the result is split into data and a failure text that the panels share. The forms
 * get the heading button's reload as their callback after saving, so what was saved comes back
 * through the card and not by a local change. A ward gets the measurement form, with the weekly
 * report form if that is asked for too; anyone else gets the body panel.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { readRecord } from '@/lib/read';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Notice } from '@/ui/Notice';
import { ProgressPanel, ProgressWorkspace } from '@/ui/ProgressWorkspace';
import { space } from '@/ui/theme';
import type { StrengthEntry, WardProgressDetail } from '../clients/records/wardProgress';
import { createDayCard } from '../kit/createDayCard';
import { useDayCard } from '../kit/useDayCard';
import { HeldPlace } from '../kit/HeldPlace';
import { coachingWorkouts } from '../transport/coachingClients';
import { BodyPanel } from './BodyPanel';
import { CoachedProgressOverview } from './CoachedProgressOverview';
import { HistoryEntry } from './HistoryEntry';
import { dayText } from './measurementFields';
import { NativeMeasurementForm } from './NativeMeasurementForm';
import { NativePhotoReports } from './NativePhotoReports';
import { NativeWeeklyReportForm } from './NativeWeeklyReportForm';
import { WeeklyReportHistory } from './WeeklyReportHistory';

interface NativeWardProgressProps {
  ward: string;
  /** The ward looks at their own progress, and can add measurements. */
  self?: boolean;
  /** With `self`: the ward also sends weekly and photo reports to a trainer. */
  weekly?: boolean;
}

/** The measurements, reports and lifted weights of a ward, for the ward and for their trainer. */
export function NativeWardProgress({ ward, self = false, weekly = false }: NativeWardProgressProps) {
  // A new key mounts the inner component afresh, as when "usr_a:true:true" becomes
  // "usr_b:true:true". Without it the card, which is made on the first render only, would go on
  // reading the earlier ward.
  return <WardProgress key={[ward, self, weekly].join(':')} ward={ward} self={self} weekly={weekly} />;
}

function WardProgress({ ward, self, weekly }: Required<NativeWardProgressProps>) {
  const [progress] = useState(() =>
    createDayCard(
      () => readProgress(ward),
      () => FAILED,
    ),
  );
  const { value, message } = useDayCard(progress);
  // A refusal arrives as an ordinary value and so takes the place of older data; here it becomes
  // no data, with the same text as a failed read. A failed read has its text in the message, which
  // can stand beside data that is still shown.
  const data = value === 'denied' ? null : value;
  const failure = value === 'denied' ? FAILED : message;
  // Needs both flags: weekly without self brings no report form.
  const reports = self && weekly;
  const [isRefreshing, setRefreshing] = useState(false);

  async function reload() {
    setRefreshing(true);
    await progress.load();
    setRefreshing(false);
  }

  // Spread onto the heading button and also handed to the notice, so both show busy during the
  // same reload.
  const refresh = { label: 'Обновить историю', busy: isRefreshing, onPress: () => void reload() };
  /** In an open panel, which covers the page's own message and button. */
  const retry = !!failure && <Notice kind="warning" text={failure} action={refresh} />;
  const own = { owner: ward, data, retry, onSaved: refresh.onPress };

  return (
    <ProgressWorkspace>
      <View style={styles.heading}>
        <AppText variant="heading" role="heading" aria-level={2} style={styles.title}>
          Прогресс
        </AppText>
        <Button variant="quiet" compact style={styles.refresh} {...refresh} />
      </View>
      {!!failure && <Notice kind="warning" text={failure} />}
      {(!self || weekly) && <NativePhotoReports ward={ward} self={self} />}
      <HeldPlace isEmpty={!data && !failure}>
        {data && <CoachedProgressOverview data={data} self={reports} />}
      </HeldPlace>
      {reports && <NativeWeeklyReportForm {...own} />}
      {self ? <NativeMeasurementForm {...own} /> : <BodyPanel data={data} retry={retry} />}
      <ProgressPanel name="week" title="Отчёты и упражнения">
        {data ? <WeekPanel data={data} /> : retry}
      </ProgressPanel>
    </ProgressWorkspace>
  );
}

/** What was shown before may stay when the service can't be asked, but not when it refuses to show it. */
const readProgress = (ward: string): Promise<WardProgressDetail | 'denied'> =>
  coachingWorkouts.progress(ward).catch((error: unknown) => {
    // An error without a status gives NaN here, which matches neither number, so a lost connection
    // is thrown on as a failure and not taken for a refusal.
    if ([401, 403].includes(Number(readRecord(error).status))) return 'denied';
    throw error;
  });

const FAILED = 'Не удалось обновить прогресс. Проверьте соединение и доступ к замерам.';

/**
 * Without reports the history is left out, while an empty list still reaches it and is told of as
 * empty.
 */
function WeekPanel({ data: { reports, photos_allowed, strength } }: { data: WardProgressDetail }) {
  return (
    <>
      {reports && <WeeklyReportHistory reports={reports} photosAllowed={photos_allowed} />}
      {strength.length > 0 && (
        <AppText variant="subheading" role="heading" aria-level={2}>
          Силовые
        </AppText>
      )}
      {strength.map((exercise, at) => (
        <HistoryEntry key={at} title={`${dayText(exercise.day_ymd)} · ${exercise.exercise_title}`}>
          <AppText variant="small" tone="soft">
            {setsText(exercise)}
          </AppText>
        </HistoryEntry>
      ))}
    </>
  );
}

/**
 * Sets of 80 × 5 and of an unknown weight × 8 give "80 кг × 5 · — кг × 8". A zero is shown as 0,
 * since only null or undefined becomes a dash.
 */
const setsText = ({ sets }: StrengthEntry) =>
  sets
    .map(({ actual_weight_kg: weight, actual_reps: reps }) => `${weight ?? '—'} кг × ${reps ?? '—'}`)
    .join(' · ');

const styles = StyleSheet.create({
  // The button is taller than the title that it stands beside.
  heading: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', marginVertical: -space.sm },
  title: { flexGrow: 1 },
  // Its words end where the panels do.
  refresh: { marginHorizontal: -space.lg },
});
