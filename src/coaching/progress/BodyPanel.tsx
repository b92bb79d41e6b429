import type { ReactNode } from 'react';
import { AppText } from '@/ui/AppText';
import { BodyIllustration } from '@/ui/bodyMap/BodyIllustration';
import { ProgressPanel } from '@/ui/ProgressWorkspace';
import type { WardProgressDetail } from '../clients/records/wardProgress';
import { HistoryEntry } from './HistoryEntry';
import { dayText, mappedValues, valuesText } from './measurementFields';

interface BodyPanelProps {
  data: WardProgressDetail | null;
  /** Stand between the map and the history. */
  children?: ReactNode;
  footer?: ReactNode;
  retry: ReactNode;
}

/** The latest measurement on the map, and all of them under it. */
export function BodyPanel({ data, children, footer, retry }: BodyPanelProps) {
  return (
    <ProgressPanel name="body" title="Карта замеров" footer={data && footer}>
      {data ? <Measurements data={data}>{children}</Measurements> : retry}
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
  const [latest] = items;
  return (
    <>
      {latest && <BodyIllustration values={mappedValues(latest)} />}
      {children}
      {!latest && <AppText tone="muted">Замеров пока нет.</AppText>}
      {entries.map((entry) => (
        <HistoryEntry key={`${entry.kind} ${entry.date}`} title={dayText(entry.date)}>
          <AppText variant="small" tone="soft">
            {valuesText(entry)}
          </AppText>
        </HistoryEntry>
      ))}
    </>
  );
}
