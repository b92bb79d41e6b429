/*
 * Chooses between the blocked notice, the member's own day and the trainer programme from the
 * cached role, and covers the choice while that role is unverified. The sections stay mounted
 * under the cover, so a new check costs nobody an open editor or typed text. A pull first has the
 * role checked again and then raises `refreshKey`, which passes down through the sections and
 * `PageRefreshes` as the signal to read again. In the programme, the ward directory reports back
 * whether a ward is open, and the dashboard's requests stop for that time.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PageRefreshes } from '@/coaching/kit/useDayCard';
import { EditorAction } from '@/coaching/kit/EditorAction';
import type { CoachingRole } from '@/coaching/mode/coachingRole';
import { useCoachingMode } from '@/coaching/mode/useCoachingMode';
import { NativeWorkouts } from '@/coaching/training/NativeWorkouts';
import { AppText } from '@/ui/AppText';
import { goBack } from '@/ui/goBack';
import { SignInButton } from '@/ui/LeadToSignIn';
import { Notice } from '@/ui/Notice';
import { IsPutAway } from '@/ui/Overlay';
import type { Refresh } from '@/ui/PullToRefresh';
import { Screen, ScreenHeader } from '@/ui/Screen';
import { useLasting } from '@/ui/useLasting';
import { NativeAccessPanel } from '../access/NativeAccessPanel';
import { IsLocked } from '../editor/EditorWindow';
import { NativeWardDirectory } from '../wards/NativeWardDirectory';
import { CoachingDashboard } from './CoachingDashboard';

const leave = () => goBack('/(tabs)');

/** A check that is over sooner goes unnoticed. */
const UNNOTICED_MS = 300;

/** The trainer programme: a trainer's wards, a ward's trainer. `personal` shows the member's own day instead. */
export function CoachingScreen({ personal = false }: { personal?: boolean }) {
  const mode = useCoachingMode();
  // A role can be present while `verified` is false: the page is then kept but hidden. Without a
  // role there is only the cover.
  const { cachedState: role, verified, message } = mode;
  const [refreshing, setRefreshing] = useState(false);
  const [refreshKey, setRefreshKey] = useState(0);
  const title = personal ? 'Мой режим' : 'Тренерская';

  // The role is awaited before the key goes up, so the cards read again after the access has been
  // asked about, not alongside it.
  async function onRefresh() {
    setRefreshing(true);
    await mode.refresh();
    // Taken from the current value, since the one this closure holds may be out of date after the
    // await. The count starts at 0, which the ward directory reads as no refresh yet.
    setRefreshKey((key) => key + 1);
    setRefreshing(false);
  }

  const refresh = { refreshing, onRefresh: () => void onRefresh() };
  const section = { mode, title, refresh, refreshKey };

  // Two layers. The lower holds the section, keyed by user so that another account gets fresh
  // state; the upper is the cover. Unverified without a message, editor windows are locked but
  // left in place; unverified with a message, they are put away as well. The notice's button and
  // the pull share one refresh, so `refreshing` marks both as busy.
  return (
    <View style={styles.page}>
      {role && (
        // Kept while the access is in doubt, with all that was opened and typed.
        <View key={role.user_id} aria-hidden={!verified} style={[styles.page, !verified && styles.hidden]}>
          <IsLocked value={!verified}>
            {/* After a failed check an open window would lie over the button for the next one. */}
            <IsPutAway value={!verified && !!message}>
              <PageRefreshes value={refreshKey}>
                {!!role.section_blocked && <BlockedSection {...section} />}
                {!role.section_blocked && personal && <PersonalSection {...section} role={role} />}
                {!role.section_blocked && !personal && <ProgrammeSection {...section} role={role} />}
              </PageRefreshes>
            </IsPutAway>
          </IsLocked>
        </View>
      )}
      {!verified && (
        <View style={StyleSheet.absoluteFill}>
          <Screen title={title} onBack={leave} refresh={refresh}>
            {!!message && (
              <Notice
                kind="warning"
                text={message}
                action={{ label: 'Повторить проверку', busy: refreshing, onPress: refresh.onRefresh }}
              />
            )}
            <SignInButton message={message} />
            <Checking />
          </Screen>
        </View>
      )}
    </View>
  );
}

function Checking() {
  // Mounted with the cover, so the wait starts when the cover appears: a check that ends after 200
  // ms takes the cover away before the text is due.
  const isNoticed = useLasting(true, UNNOTICED_MS);
  return (
    isNoticed && (
      <AppText tone="soft" aria-live="polite">
        Проверяем доступ…
      </AppText>
    )
  );
}

interface SectionProps {
  mode: ReturnType<typeof useCoachingMode>;
  title: string;
  refresh: Refresh;
  /** Counts the refreshes that are over. */
  refreshKey: number;
}

/**
 * Stands in for the personal and the programme view alike, since `section_blocked` is tested
 * before `personal`.
 */
function BlockedSection({ title, refresh }: SectionProps) {
  return (
    <Screen title={title} onBack={leave} refresh={refresh}>
      <AppText tone="soft">
        Доступ к тренерскому разделу ограничен. Личный режим приложения и пай доступны.
      </AppText>
      <EditorAction label="Личный паевой фонд" onPress={() => router.push('/more/coaching-fund')} />
      <EditorAction label="Мои публикации и запросы" onPress={() => router.push('/more/trainers')} />
    </Screen>
  );
}

function PersonalSection({ mode, role, title, refresh }: SectionProps & { role: CoachingRole }) {
  // A coached member sees the trainer's targets and gets a way to the ration of a day; for anyone
  // else the handler is undefined.
  const isCoached = mode.cachedMode === 'coached';
  const openRation = (ymd: string) => router.push({ pathname: '/coached-ration', params: { ymd } });
  return (
    <Screen title={title} onBack={leave} refresh={refresh}>
      <NativeWorkouts
        self
        wardId={role.user_id}
        trainerTargetsOnly={isCoached}
        onOpenNutrition={isCoached ? openRation : undefined}
      />
    </Screen>
  );
}

function ProgrammeSection({ mode, role, title, refresh, refreshKey }: SectionProps & { role: CoachingRole }) {
  // Set by the directory through `onSelectionChange`. The dashboard sits in the directory's
  // header, which stays mounted beneath an open ward, so without this flag it would go on with its
  // requests out of sight.
  const [isWardOpen, setWardOpen] = useState(false);
  const { user_id: owner, trainer_status, trainer_id } = role;
  const dashboard = (
    <CoachingDashboard
      data={role}
      requestsEnabled={mode.verified && !isWardOpen}
      refreshKey={refreshKey}
      onRefresh={refresh.onRefresh}
    />
  );
  // Depends on `trainer_id` and the relation, not on `trainer_status`: an active trainer can have
  // a trainer too, and then finds this under the roster.
  const ownTrainer = (
    <>
      {mode.relation === 'inactive' && (
        <AppText tone="soft">Связь сохранена, но сопровождение сейчас недоступно.</AppText>
      )}
      {!!trainer_id && <NativeAccessPanel owner={owner} />}
    </>
  );

  // Any standing but active gets a plain page without a roster. The directory below brings a
  // Screen of its own, which is why the title and the dashboard go into its header instead.
  if (trainer_status !== 'active') {
    return (
      <Screen title={title} onBack={leave} refresh={refresh}>
        {dashboard}
        {ownTrainer}
      </Screen>
    );
  }
  return (
    <NativeWardDirectory
      owner={owner}
      header={
        <>
          <ScreenHeader title={title} onBack={leave} />
          {dashboard}
        </>
      }
      footer={ownTrainer}
      refresh={refresh}
      refreshKey={refreshKey}
      onSelectionChange={setWardOpen}
    />
  );
}

/**
 * Opacity keeps the hidden page laid out and mounted. An invisible view would still take touches,
 * hence `pointerEvents`.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  hidden: { opacity: 0, pointerEvents: 'none' },
});
