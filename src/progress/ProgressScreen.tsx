import { useEffect, useState, useSyncExternalStore } from 'react';
import { ProgressPage } from './panels/ProgressPage';
import { createWeeklyReport } from './report/createWeeklyReport';
import { weeklyCheckinOf } from './report/weeklyCheckin';
import { WeeklyReportPanel } from './report/WeeklyReportPanel';
import { useProgress } from './useProgress';

export function ProgressScreen() {
  const { progress, state } = useProgress();
  const [report] = useState(() => createWeeklyReport(progress));
  const form = useSyncExternalStore(report.subscribe, report.get);
  useEffect(() => report.open(), [report]);

  const checkin = weeklyCheckinOf(state);
  return (
    <ProgressPage
      state={state}
      onRefresh={progress.refreshProgress}
      onRetry={() => progress.requestProgressLoad()}
      onPickWeek={(selectedWeekKey) => progress.edit({ selectedWeekKey })}
      setDetailMode={(detailMode) => progress.edit({ detailMode })}
      reportBadge={checkin.weeklyReportBadge}
      reportStatus={checkin.statusLine}
    >
      <WeeklyReportPanel state={state} checkin={checkin} report={report} form={form} />
    </ProgressPage>
  );
}
