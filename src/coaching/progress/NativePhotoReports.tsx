import { useEffect, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { readMoment } from '@/lib/moments';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { space } from '@/ui/theme';
import { useLasting } from '@/ui/useLasting';
import { EditorAction } from '../kit/EditorAction';
import { createPhotoReports } from './createPhotoReports';
import { FormMessage } from './FormMessage';
import { HistoryEntry } from './HistoryEntry';
import { NativePhotoReportImage } from './NativePhotoReportImage';
import type { PhotoReport } from './photoRequest';

interface NativePhotoReportsProps {
  /** Give the element a key made of it. */
  ward: string;
  /** The ward looks at their own, and can add to them. */
  self: boolean;
  initialOpen?: boolean;
}

/** What a ward has shown their trainer, photo by photo and without measurements. */
export function NativePhotoReports({ ward, self, initialOpen = false }: NativePhotoReportsProps) {
  const [reports] = useState(() => createPhotoReports(ward, initialOpen));
  useEffect(() => reports.open(), [reports]);
  const { isOpen, owner, page, offset, message, isSaving, pending } = useSyncExternalStore(
    reports.subscribe,
    reports.get,
  );
  const isSlow = useLasting(isOpen && !page && !message);
  const canPick = !isSaving && !pending;

  const toggle = (
    <Button
      variant="secondary"
      label={self ? 'Фотоотчёт тренеру ↗' : 'Фотоотчёты подопечного ↗'}
      aria-expanded={isOpen}
      onPress={reports.toggle}
    />
  );
  if (!isOpen) return toggle;
  return (
    <>
      {toggle}
      <Card>
        <AppText variant="small" tone="muted">
          Без обязательных замеров. Одного фото достаточно. До 12 фото в отчёте. Просмотр — по нажатию на
          фото.
        </AppText>
        {self && page?.can_create && (
          <EditorAction
            label="Новый фотоотчёт · выбрать фото"
            disabled={!canPick}
            onPress={() => void reports.upload()}
          />
        )}
        {self && pending && (
          <EditorAction
            label="Повторить отправку того же фото"
            busy={isSaving}
            onPress={() => void reports.upload()}
          />
        )}
        <FormMessage text={message} />
        {isSlow && <AppText tone="muted">Загружаем отчёты…</AppText>}
        {page?.items.map((report) => (
          <Report
            key={report.report_id}
            report={report}
            owner={owner}
            onAppend={self && report.can_append ? () => void reports.upload(report.report_id) : undefined}
            disabled={!canPick}
          />
        ))}
        {page?.items.length === 0 && <AppText tone="muted">Фотоотчётов пока нет.</AppText>}
        {offset > 0 && (
          <EditorAction variant="quiet" label="Более новые отчёты" onPress={reports.showNewer} />
        )}
        {page?.has_more && (
          <EditorAction variant="quiet" label="Предыдущие отчёты" onPress={reports.showOlder} />
        )}
        <EditorAction variant="quiet" label="Обновить фотоотчёты" onPress={reports.reload} />
      </Card>
    </>
  );
}

interface ReportProps {
  report: PhotoReport;
  owner: string;
  onAppend?: () => void;
  disabled: boolean;
}

function Report({ report: { created_at, photo_ids }, owner, onAppend, disabled }: ReportProps) {
  return (
    <HistoryEntry title={`${readMoment(created_at)?.day ?? '—'} · ${photo_ids.length} фото`}>
      <View style={styles.photos}>
        {photo_ids.map((id) => (
          <NativePhotoReportImage key={id} owner={owner} id={id} />
        ))}
      </View>
      {onAppend && (
        <EditorAction
          variant="quiet"
          label="Дополнить отчёт · добавить фото"
          disabled={disabled}
          onPress={onAppend}
        />
      )}
    </HistoryEntry>
  );
}

const styles = StyleSheet.create({
  photos: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm, marginVertical: space.xs },
});
