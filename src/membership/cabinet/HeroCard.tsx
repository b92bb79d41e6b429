import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { birthDateToInput as formatDisplayDate } from '@/lib/birthDate';
import { readMoment } from '@/lib/moments';
import { firstText } from '@/lib/read';
import { alerts } from '@/platform/alerts';
import { clipboard } from '@/platform/clipboard';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { radius, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { type CabinetState, viewOf } from './cabinetData';

const COPIED_MS = 1800;

const APPLYING = {
  icon: 'clock-outline',
  word: 'заявка',
  tone: 'warning',
  summary: 'Анкета и документы',
} as const;

const LOOKS = {
  member: { icon: 'check-decagram-outline', word: 'активен', tone: 'success', summary: 'Активный статус' },
  pending: { icon: 'clock-outline', word: 'проверка', tone: 'warning', summary: 'Заявка на рассмотрении' },
  rejected: {
    icon: 'alert-circle-outline',
    word: 'отклонена',
    tone: 'danger',
    summary: 'Нужна повторная подача',
  },
  excluded: APPLYING,
  application: APPLYING,
  loading: APPLYING,
} as const;

export function HeroCard({ state }: { state: CabinetState }) {
  const view = viewOf(state);
  const isMember = view === 'member';
  const { icon, word, tone, summary } = LOOKS[view];
  const number = firstText(state.record?.membership.member_id, state.status?.user.member_id);
  const admission = firstText(state.record?.membership.member_since, state.status?.user.member_since);
  // Only what has a time is a moment, and may fall on another day here.
  const moment = admission.includes('T') ? readMoment(admission) : null;
  const admitted = moment?.day ?? formatDisplayDate(admission);
  // With large text the date has a line of its own.
  const separator = useLargeText() ? '' : '· ';
  const since = isMember && admitted ? `${separator}с ${admitted}` : '';

  return (
    <Card variant="hero" contentStyle={styles.card}>
      <View style={styles.top}>
        <AppText variant="title" role="heading" aria-level={2}>
          {isMember ? 'Пайщик' : 'Регистрация'}
        </AppText>
        <View style={[styles.pill, { backgroundColor: surfaces[tone] }]}>
          <Icon name={icon} tone={tone} size={16} />
          <AppText variant="smallStrong" tone={tone}>
            {word}
          </AppText>
        </View>
      </View>
      <AppText variant="small" tone="muted">
        {isMember ? 'Кабинет, документы и доступы.' : 'Анкета для подачи заявления.'}
      </AppText>
      {isMember && number ? (
        <MemberNumber key={number} number={number} since={since} />
      ) : (
        <AppText tone="soft">{`${summary} ${since}`.trim()}</AppText>
      )}
    </Card>
  );
}

function MemberNumber({ number, since }: { number: string; since: string }) {
  // A count, so that each copy starts the time anew.
  const [copies, setCopies] = useState(0);
  useEffect(() => {
    if (!copies) return;
    const timer = setTimeout(() => setCopies(0), COPIED_MS);
    return () => clearTimeout(timer);
  }, [copies]);

  const copy = () =>
    clipboard.write(number).then(
      () => setCopies((count) => count + 1),
      () => alerts.show('Не удалось скопировать', 'Попробуйте ещё раз.'),
    );

  return (
    <Tappable
      aria-label={copies ? 'Номер пайщика скопирован' : `Скопировать номер пайщика ${number}`}
      accessibilityHint="Копирует номер пайщика в буфер обмена"
      style={styles.number}
      onPress={copy}
    >
      <AppText variant="figure" tone="accent">{`№ ${number}`}</AppText>
      <Icon name={copies ? 'check' : 'content-copy'} tone={copies ? 'success' : 'muted'} size={18} />
      {!!since && <AppText tone="soft">{since}</AppText>}
    </Tappable>
  );
}

const styles = StyleSheet.create({
  card: { gap: space.xs },
  top: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: space.sm,
  },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.xs,
    paddingHorizontal: space.md,
    paddingVertical: space.xs,
    borderRadius: radius.pill,
  },
  number: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    alignContent: 'center',
    justifyContent: 'flex-start',
    columnGap: space.sm,
    marginBottom: -space.sm,
  },
});
