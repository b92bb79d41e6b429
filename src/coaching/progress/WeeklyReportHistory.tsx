/*
 * Lists past weekly reports a few at a time, each with its figures and, if it has them, its two
 * photos. The viewer's id is read once at the top and handed down, because the photos are fetched
 * for whoever looks and not for the ward. Whether the photos may be seen only adds a hint here;
 * each report decides by its own data whether to show them.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { space } from '@/ui/theme';
import type { WeeklyReportEntry } from '../clients/records/wardProgress';
import { EditorAction } from '../kit/EditorAction';
import { PrivatePhoto } from '../kit/PrivatePhoto';
import { HistoryEntry } from './HistoryEntry';
import { dayText, valuesText } from './measurementFields';
import { useViewer } from './useViewer';

/**
 * Ends in "?", so what follows in an accepted path can only be the query of this one address.
 */
const PHOTO_PATH = '/coaching/workspace/progress/photo?';
const SIDES = [
  { side: 'front', label: 'Спереди' },
  { side: 'side', label: 'Сбоку' },
] as const;

/** How many show at first, and how many more with each press. */
const STEP = 4;

interface WeeklyReportHistoryProps {
  /** Newest first. */
  reports: WeeklyReportEntry[];
  /** Null when unknown. */
  photosAllowed: boolean | null;
}

export function WeeklyReportHistory({ reports, photosAllowed }: WeeklyReportHistoryProps) {
  const viewer = useViewer();
  // With 10 reports it goes 4, 8, 12. The slice stops at the tenth by itself, and the button goes
  // because 12 < 10 is false.
  const [count, setCount] = useState(STEP);
  // The hint needs an outright false; for null, when it isn't known, nothing is claimed.
  return (
    <>
      <AppText variant="subheading" role="heading" aria-level={2}>
        Недельные отчёты
      </AppText>
      {reports.length === 0 && <AppText tone="muted">Фотоотчётов пока нет.</AppText>}
      {photosAllowed === false && (
        <AppText variant="small" tone="muted">
          Для просмотра фото подопечный должен разрешить «Фотоотчёты» в настройках доступа к данным.
        </AppText>
      )}
      {reports.slice(0, count).map((report) => (
        <Report key={report.date} report={report} viewer={viewer} />
      ))}
      {count < reports.length && (
        <EditorAction variant="quiet" label="Предыдущие отчёты" onPress={() => setCount(count + STEP)} />
      )}
    </>
  );
}

function Report({ report, viewer }: { report: WeeklyReportEntry; viewer: string }) {
  const { date, bmi, bodyfat_percent: bodyFat, photos } = report;
  // Unknown figures give false, and a report with no measurements gives an empty text; the filter
  // drops both, so no blank line is left.
  const lines = [
    valuesText(report),
    bmi !== null && `Индекс массы тела: ${bmi}`,
    bodyFat !== null && `Оценка доли жира: ${bodyFat}%`,
  ].filter(Boolean);
  return (
    <HistoryEntry title={dayText(date)}>
      {lines.map((line, at) => (
        <AppText key={at} variant="small" tone="soft">
          {line}
        </AppText>
      ))}
      {photos && (
        <View style={styles.photos}>
          {SIDES.map(({ side, label }) => (
            <ReportPhoto key={side} path={photos[side]} label={label} viewer={viewer} />
          ))}
        </View>
      )}
    </HistoryEntry>
  );
}

function ReportPhoto({ path, label, viewer }: { path: string; label: string; viewer: string }) {
  // A path that doesn't begin as expected, an empty one included, takes up no place, and the other
  // side then has the whole row.
  if (!path.startsWith(PHOTO_PATH)) return null;
  // Until the viewer is known, an empty frame of the same height holds the place, so the entry
  // doesn't jump when the photo comes.
  return (
    <View style={styles.photo}>
      <AppText variant="meta" tone="muted">
        {label}
      </AppText>
      {viewer ? (
        <PrivatePhoto owner={viewer} path={path} label={label} style={styles.frame} />
      ) : (
        <View style={styles.frame} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  photos: { flexDirection: 'row', gap: space.sm, marginTop: space.xs },
  photo: { flex: 1, gap: space.xs },
  frame: { height: 210 },
});
