import type { ReactNode } from 'react';
import { AppText } from '@/ui/AppText';
import { BodyIllustration } from '@/ui/bodyMap/BodyIllustration';
import { ProgressPanel } from '@/ui/ProgressWorkspace';
import type { WardProgressDetail } from '../clients/records/wardProgress';
import { HistoryEntry, HistoryList } from './HistoryList';
import { dayText, latestValues, mappedValues, valuesText } from './measurementFields';

interface BodyPanelProps {
  data: WardProgressDetail | null;
  /** Stand between the map and the history. */
  children?: ReactNode;
  footer?: ReactNode;
}

/** Each girth on the map as it was last measured, and all measurements under it. */
export function BodyPanel({ data, children, footer }: BodyPanelProps) {
  return (
    <ProgressPanel name="body" title="Карта замеров" footer={data && footer}>
      {data && <Measurements data={data}>{children}</Measurements>}
    </ProgressPanel>
  );
}

function Measurements({
  data: { items, reports },
  children,
}: {
  data: WardProgressDetail;
  children: ReactNode;
}) {
  // The weekly ones have a history of their own, if the service sends it.
  const entries = items.filter(({ kind }) => kind !== 'weekly' || !reports);
  return (
    <>
      {items.length > 0 && <BodyIllustration values={mappedValues(latestValues(items))} />}
      {children}
      {items.length === 0 && <AppText tone="muted">Замеров пока нет.</AppText>}
      <HistoryList entries={entries} step={20} moreLabel="Предыдущие замеры">
        {(entry) => (
          <HistoryEntry key={`${entry.kind} ${entry.date}`} title={dayText(entry.date)}>
            <AppText variant="small" tone="soft">
              {valuesText(entry)}
            </AppText>
          </HistoryEntry>
        )}
      </HistoryList>
    </>
  );
}
