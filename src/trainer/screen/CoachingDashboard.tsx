/*
 * Lays out a member's way into the trainer programme: a role card and a fund card with a link
 * under each, then the sent requests, the introduction and, for an active trainer, the template
 * library. A single `sheet` value says which of the two sheets is open, so they can't be open
 * together. The coaching record belongs to the host. A confirmed role change closes the sheet and
 * has the host read the record again through `onRefresh`.
 */
import { router } from 'expo-router';
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { rub } from '@/coaching/clients/roubles';
import type { CoachingRole } from '@/coaching/mode/coachingRole';
import { AppText } from '@/ui/AppText';
import { Sheet } from '@/ui/Sheet';
import { Tappable } from '@/ui/Tappable';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { VmPremiumPanel } from '@/ui/VmPremiumPanel';
import { SentInquiryCards } from '../directory/SentInquiryCards';
import { NativeTemplateLibrary } from '../editor/NativeTemplateLibrary';
import { CoachingFundArt } from '../fund/CoachingFundArt';
import { useShareSummary } from '../fund/useShareSummary';
import { CoachingIntroduction } from '../leaders/CoachingIntroduction';
import { LeadersPanel } from '../leaders/LeadersPanel';
import { NativeRolePanel } from '../role/NativeRolePanel';
import { LinkedRings } from './LinkedRings';

interface CoachingDashboardProps {
  data: CoachingRole;
  /** A new number has the fund read again. */
  refreshKey: number;
  /**
   * Called after a saved change, and also when the role panel finds its record outdated or the
   * terms have been accepted.
   */
  onRefresh: () => void;
  /** Off while nobody looks at the sent requests. */
  requestsEnabled?: boolean;
}

/** Where the member stands in the trainer programme, and what it leads to. */
export function CoachingDashboard({
  data,
  refreshKey,
  onRefresh,
  requestsEnabled = true,
}: CoachingDashboardProps) {
  const { user_id: owner, trainer_status: status } = data;
  // Only `active` counts; a suspended trainer sees neither the template library nor the trainer's
  // wording on the card.
  const isTrainer = status === 'active';
  const [sheet, setSheet] = useState<'role' | 'leaders' | null>(null);
  const closeSheet = () => setSheet(null);
  // With large text the columns stand one above the other and lose `half`, whose `flex: 1` would
  // then divide height instead of width.
  const largeText = useLargeText();

  // The research link leads active and former trainers to the research itself and everyone else to
  // the fund page. Sent requests are switched off while a sheet covers them, and their key starts
  // them anew for another owner. The role sheet has its own scrolling turned off because the panel
  // inside scrolls by itself and needs that scroller to bring a confirmation into view.
  return (
    <>
      <View style={[styles.columns, largeText && styles.stacked]}>
        <View style={[styles.column, !largeText && styles.half]}>
          <RoleCard data={data} onPress={() => setSheet('role')} />
          <Link
            label="Исследования ↗"
            onPress={() =>
              router.push(isTrainer || status === 'closed' ? '/more/research' : '/more/coaching-fund')
            }
          />
        </View>
        <View style={[styles.column, !largeText && styles.half]}>
          <FundCard owner={owner} refreshKey={refreshKey} />
          <Link label="Таблица лидеров ↗" onPress={() => setSheet('leaders')} />
        </View>
      </View>
      <SentInquiryCards key={owner} owner={owner} enabled={requestsEnabled && sheet === null} />
      <CoachingIntroduction status={status} />
      {isTrainer && <NativeTemplateLibrary owner={owner} />}
      <Sheet open={sheet === 'role'} title="Связь" scroll={false} onClose={closeSheet}>
        <NativeRolePanel
          initiallyOpen
          data={data}
          onSaved={() => {
            // The record handed over by the panel isn't used here: what the dashboard shows next
            // comes from the host's new reading.
            closeSheet();
            onRefresh();
          }}
          onRefresh={onRefresh}
        />
      </Sheet>
      <Sheet open={sheet === 'leaders'} title="Таблица лидеров" onClose={closeSheet}>
        <LeadersPanel owner={owner} />
      </Sheet>
    </>
  );
}

function RoleCard({ data, onPress }: { data: CoachingRole; onPress: () => void }) {
  const isTrainer = data.trainer_status === 'active';
  // The visible texts and the spoken label are chosen separately, so a change of wording has to be
  // made in both places.
  const { title, line } = roleTexts(data);
  return (
    <DashboardCard
      label={isTrainer ? 'Вы тренер. Как подключить подопечного?' : 'Тренерская программа: подключение'}
      caption="СВЯЗЬ"
      onPress={onPress}
    >
      <AppText variant="subheading">{`${title} ▸`}</AppText>
      <AppText variant="small" tone="soft">
        {line}
      </AppText>
      <LinkedRings />
    </DashboardCard>
  );
}

/**
 * The sum and the line below it are settled separately. Before the first answer they are a dash
 * and `Загрузка состояния…`; an account that doesn't exist keeps the dash but says so; an existing
 * one shows its sum. An error replaces only the line, so a sum already there stays.
 */
function FundCard({ owner, refreshKey }: { owner: string; refreshKey: number }) {
  const { share, error } = useShareSummary(owner, refreshKey);
  const account = share?.account;
  const state = account?.exists ? 'Доступно к возврату' : 'Счёт ещё не открыт';
  return (
    <DashboardCard
      label="Личный паевой фонд. Вывести"
      caption="ЛИЧНЫЙ ПАЕВОЙ ФОНД"
      onPress={() => router.push('/more/coaching-fund')}
    >
      <AppText variant="figure" numberOfLines={1} adjustsFontSizeToFit>
        {account?.exists ? rub(account.available_minor) : '—'}
      </AppText>
      <AppText variant="small" tone={error ? 'warning' : 'soft'}>
        {error || (account ? state : 'Загрузка состояния…')}
      </AppText>
      <CoachingFundArt />
      <AppText variant="smallStrong" tone="accent">
        Открыть фонд ↗
      </AppText>
    </DashboardCard>
  );
}

/**
 * An active trainer is answered first, then a member with a trainer. Those left, a suspended or
 * former trainer among them, get the general invitation.
 */
function roleTexts({ trainer_status, trainer_id }: CoachingRole) {
  if (trainer_status === 'active') return { title: 'Вы тренер', line: 'Как подключить подопечного?' };
  if (trainer_id) return { title: 'Мой тренер', line: 'Подключение и сопровождение' };
  return { title: 'Стать тренером или подключиться к тренеру', line: 'Выберите свою роль' };
}

/**
 * Non-breaking spaces hold the words and the arrow together, so the arrow can't wrap to a line of
 * its own.
 */
const Link = ({ label, onPress }: { label: string; onPress: () => void }) => (
  <Tappable onPress={onPress} style={styles.link}>
    <AppText variant="smallStrong" tone="accent">
      {label.replaceAll(' ', '\u00a0')}
    </AppText>
  </Tappable>
);

/**
 * `label` is what a screen reader says for the whole card, while `caption` is the small heading on
 * it.
 */
interface DashboardCardProps {
  label: string;
  caption: string;
  onPress: () => void;
  children: ReactNode;
}

/**
 * The label stands in for the texts inside when the card is read aloud, so a sum or an error among
 * the children isn't spoken with it.
 */
function DashboardCard({ label, caption, onPress, children }: DashboardCardProps) {
  return (
    <Tappable aria-label={label} onPress={onPress} style={styles.card}>
      <VmPremiumPanel style={styles.panel} contentStyle={styles.content}>
        <AppText variant="eyebrow" tone="accentSoft">
          {caption}
        </AppText>
        {children}
      </VmPremiumPanel>
    </Tappable>
  );
}

/**
 * In a row both columns are as tall as the taller one. `flexGrow` on card, panel and content
 * passes the spare height inwards, so the two cards end level and the links below them line up.
 */
const styles = StyleSheet.create({
  columns: { flexDirection: 'row', gap: space.sm },
  stacked: { flexDirection: 'column' },
  column: { gap: space.xs },
  half: { flex: 1 },
  // In line with the text of the card above.
  link: { paddingLeft: space.md },
  card: { flexGrow: 1, justifyContent: 'flex-start' },
  panel: { flexGrow: 1 },
  content: { flexGrow: 1, gap: space.xs, padding: space.md },
});
