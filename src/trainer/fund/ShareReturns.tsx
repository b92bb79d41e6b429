import { StyleSheet, View } from 'react-native';
import type { ShareAccount, ShareReturn } from '@/coaching/clients/records/shareAccount';
import { rub } from '@/coaching/clients/roubles';
import { readMoment } from '@/lib/moments';
import { AppText } from '@/ui/AppText';
import { lines, space } from '@/ui/theme';

const STATUSES = new Map([
  ['requested', 'Заявка принята'],
  ['reserve', 'Заявка принята'],
  ['processing', 'В обработке'],
  ['returned', 'Возвращён'],
  ['rejected', 'Отклонён'],
  ['cancelled', 'Отменён'],
]);

export function ShareReturns({ items, next_offset }: ShareAccount['returns']) {
  return (
    <>
      {items.length > 0 && (
        <View>
          <AppText variant="bodyStrong" role="heading" aria-level={3} style={styles.title}>
            История возвратов
          </AppText>
          {items.map((entry) => (
            <Return key={entry.return_id} {...entry} />
          ))}
        </View>
      )}
      {next_offset !== null && (
        <AppText variant="small" tone="muted">
          Показаны последние 50 заявок.
        </AppText>
      )}
    </>
  );
}

function Return({ return_id, amount_minor, status, created_at, reason, return_terms }: ShareReturn) {
  const notes = [`${readMoment(created_at)?.day ?? '—'} · ${return_id}`, reason, return_terms.message];
  return (
    <View style={styles.entry}>
      <AppText variant="smallStrong">{`${rub(amount_minor)} · ${STATUSES.get(status) ?? status}`}</AppText>
      {notes.filter(Boolean).map((note) => (
        <AppText key={note} variant="small" tone="muted">
          {note}
        </AppText>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  title: { paddingBottom: space.sm },
  entry: { gap: space.xxs, paddingVertical: space.sm, borderTopWidth: 1, borderTopColor: lines.soft },
});
