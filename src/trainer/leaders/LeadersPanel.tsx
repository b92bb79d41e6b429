import { type ReactNode, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { rub } from '@/coaching/clients/roubles';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { clock, DAY_MS } from '@/lib/clock';
import { failureText } from '@/lib/failureText';
import { readMoment } from '@/lib/moments';
import { clamp } from '@/lib/numbers';
import { createResource } from '@/lib/resource';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Notice } from '@/ui/Notice';
import { lines, radius, selectedLook, space, surfaces, tones } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { useResource } from '@/ui/useResource';
import { DirectoryOrbit } from '../directory/DirectoryOrbit';
import { type LeadersTable, readLeaders } from './readLeaders';

type Leader = LeadersTable['items'][number];

const STATE_NOTES = new Map([
  ['not_configured', 'Первый период начнётся после настройки призовых мест в админке.'],
  ['awaiting_close', 'Система подводит итоги завершённого периода.'],
  ['paused', 'Новые награды на этот период выключены.'],
]);

/** The trainers' table of places. It stands in a sheet, and starts afresh with each opening. */
export function LeadersPanel({ owner }: { owner: string }) {
  const [period, setPeriod] = useState<number | null>(null);
  // Another period's table is never shown in the place of the chosen one.
  const table = useMemo(() => createResource(() => readLeaders(owner, period)), [owner, period]);
  const { state, refresh } = useResource(table);
  const shown = state.kind === 'ready' ? state.value : null;
  const error = state.kind === 'failed' ? state.error : state.kind === 'ready' && state.refreshError;
  const isBusy = refresh.refreshing || state.kind === 'loading';
  // Stay where they are while another period is loaded, or can't be.
  const [history, setHistory] = useState<number[]>([]);
  if (shown && shown.history !== history) setHistory(shown.history);
  const note = STATE_NOTES.get(shown?.state ?? '');
  const failure = !!error && (
    <Notice kind="error" text={failureText(error, 'Не удалось загрузить рейтинг.')} />
  );

  return (
    <View style={styles.panel}>
      <View>
        <AppText variant="eyebrow" tone="accentSoft">
          ТРЕНЕРСКАЯ · ВНУТРЕННИЙ РЕЙТИНГ
        </AppText>
        <AppText variant="heading" role="heading">
          Лидеры участия
        </AppText>
      </View>
      <View style={styles.emblem}>
        <DirectoryOrbit />
      </View>
      {!!shown?.starts_at && (
        <AppText variant="small" tone="soft" centered>
          {periodLine(shown)}
        </AppText>
      )}
      <OwnResult table={shown} />
      {!!note && <Notice text={note} />}
      {shown && shown.prizes.length > 0 && <Prizes prizes={shown.prizes} />}
      <AppText variant="subheading" role="heading" aria-level={2}>
        {shown?.state === 'closed' ? 'Итоговая таблица' : 'Текущие места'}
      </AppText>
      {shown ? <Places items={shown.items} /> : failure}
      {shown?.state === 'open' && shown.items.length === 0 && (
        <AppText tone="muted">Подтверждённых результатов пока нет.</AppText>
      )}
      {history.length > 0 && (
        <View style={styles.periods}>
          <Button variant="quiet" compact label="Сейчас" onPress={() => setPeriod(null)} />
          {history.map((past) => (
            <Button
              key={past}
              variant="quiet"
              compact
              label={`Период ${past + 1}`}
              onPress={() => setPeriod(past)}
            />
          ))}
        </View>
      )}
      <AppText variant="small" tone="muted">
        В зачёт идут посылки после получения и закрытия заказа +24 часа. Без доставки и подписок; отмены
        уменьшают результат. Равные суммы делят место.
      </AppText>
      <AppText variant="small" tone="muted">
        Надбавка действует следующие 30 дней на обычные начисления, включая подписки. Итоговая ставка — не
        более 100%. Особые условия первого приглашения сохраняются.
      </AppText>
      {shown && failure}
      <EditorAction
        label={isBusy ? 'Загрузка…' : 'Обновить рейтинг'}
        disabled={isBusy}
        onPress={() => void refresh.onRefresh()}
      />
    </View>
  );
}

function OwnResult({ table }: { table: LeadersTable | null }) {
  const largeText = useLargeText();
  const own = table?.items.find(({ is_me }) => is_me);
  const award = table?.active_awards.find(({ is_me }) => is_me);
  return (
    <View style={[styles.own, largeText && styles.stacked]}>
      <OwnCard title="Ваше место" value={own ? `№ ${own.place}` : '—'}>
        {own ? rub(own.sales_minor) : 'Ожидаем подтверждённого участия'}
      </OwnCard>
      <OwnCard title="Ваша надбавка сейчас" value={table ? bonusText(award?.bonus_bps ?? 0) : '—'}>
        к обычной ставке
      </OwnCard>
    </View>
  );
}

function OwnCard({ title, value, children }: { title: string; value: string; children: ReactNode }) {
  const largeText = useLargeText();
  return (
    <Card style={!largeText && styles.half} contentStyle={styles.ownContent}>
      <AppText variant="meta" tone="soft">
        {title}
      </AppText>
      <AppText variant="title" tone="accent">
        {value}
      </AppText>
      <AppText variant="small" tone="muted">
        {children}
      </AppText>
    </Card>
  );
}

const Prizes = ({ prizes }: Pick<LeadersTable, 'prizes'>) => (
  <Card title="Награды следующего периода">
    <View style={styles.badges}>
      {prizes.map(({ place, bonus_bps }) => (
        <View key={place} style={styles.badge}>
          <AppText variant="smallStrong" tone="accent">{`№${place} · ${bonusText(bonus_bps)}`}</AppText>
        </View>
      ))}
    </View>
  </Card>
);

function Places({ items }: Pick<LeadersTable, 'items'>) {
  const scale = Math.max(1, items[0]?.sales_minor ?? 0);
  return (
    <View role="list" style={styles.places}>
      {items.map((leader, index) => (
        <Place key={index} {...leader} share={clamp(leader.sales_minor / scale, 0, 1)} />
      ))}
    </View>
  );
}

/** The bar says how near a place is to the first. */
const Place = ({ place, member_label, sales_minor, bonus_bps, is_me, share }: Leader & { share: number }) => (
  <View role="listitem" style={[styles.place, is_me && selectedLook]}>
    <AppText variant="figure" tone={place === 1 || is_me ? 'accent' : 'muted'} style={styles.number}>
      {place}
    </AppText>
    <View style={styles.result}>
      <AppText variant="smallStrong">{is_me ? `${member_label}\u00a0·\u00a0вы` : member_label}</AppText>
      <View style={styles.track}>
        <View style={[styles.bar, is_me && styles.ownBar, { width: `${share * 100}%` }]} />
      </View>
      <AppText variant="small" tone="muted">
        {rub(sales_minor)}
      </AppText>
    </View>
    <AppText variant="smallStrong" tone={bonus_bps ? 'accent' : 'muted'}>
      {bonus_bps ? bonusText(bonus_bps) : '—'}
    </AppText>
  </View>
);

const bonusText = (bps: number) => `+${bps / 100}%`;

function periodLine({ starts_at, ends_at, state }: LeadersTable): string {
  const days = [starts_at, ends_at].map((moment) => readMoment(moment)?.day ?? '—').join(' — ');
  // Without an end, or with one that is no date, none are left.
  const daysLeft = Math.max(0, Math.ceil((Date.parse(ends_at) - clock.now()) / DAY_MS) || 0);
  return `${days} · ${state === 'closed' ? 'Итоги' : `ещё ${daysLeft} дн.`}`;
}

const styles = StyleSheet.create({
  panel: { gap: space.md },
  emblem: { alignItems: 'center' },
  own: { flexDirection: 'row', gap: space.sm },
  stacked: { flexDirection: 'column' },
  half: { flex: 1 },
  ownContent: { flexGrow: 1, gap: space.xs, padding: space.md },
  badges: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  badge: {
    paddingHorizontal: space.md,
    paddingVertical: space.xs,
    borderRadius: radius.pill,
    backgroundColor: surfaces.selected,
  },
  places: { gap: space.sm },
  place: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    padding: space.md,
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: lines.soft,
  },
  number: { minWidth: 28, textAlign: 'center' },
  result: { flex: 1, gap: 6 },
  track: { height: 4, borderRadius: 2, overflow: 'hidden', backgroundColor: lines.track },
  bar: { height: 4, borderRadius: 2, backgroundColor: tones.muted },
  ownBar: { backgroundColor: tones.accent },
  periods: { flexDirection: 'row', flexWrap: 'wrap', marginLeft: -space.lg },
});
