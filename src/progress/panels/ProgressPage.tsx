/*
 * Puts the progress tab together from one `ProgressState`: a header, a notice about the last load,
 * the overview, the panels it opens and the introduction. `Standing` speaks for the load and
 * `Overview` translates the state into the props of `ProgressOverview`. All of it but the
 * introduction sits in one `ProgressWorkspace`, because the buttons in the screen and footer open
 * panels rendered beside the screen. Nothing is stored here; picks, refreshes and retries go back
 * through the callbacks.
 */
import { router } from 'expo-router';
import type { ReactNode } from 'react';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { openProfile } from '@/ui/LeadToSignIn';
import { LoadFailure } from '@/ui/LoadFailure';
import { Loading } from '@/ui/Loading';
import { Notice } from '@/ui/Notice';
import { ProgressWorkspace } from '@/ui/ProgressWorkspace';
import { Screen, ScreenHeader } from '@/ui/Screen';
import { Tappable } from '@/ui/Tappable';
import { space } from '@/ui/theme';
import { useMemberTurn } from '@/ui/useMemberTurn';
import { bodyResponseCard } from '../bodyResponse';
import { overviewFigures } from '../overviewFigures';
import { formatModeRu } from '../planGoal';
import type { DetailMode, ProgressState } from '../progressState';
import { readHistoryWeeks } from '../records/weeklyHistory';
import { strengthTile } from '../strengthTile';
import { ProgressHeading } from './ProgressHeading';
import { ProgressIntro } from './ProgressIntro';
import { ProgressOverview, WeeklyReportButton } from './ProgressOverview';
import { ProgressPanels } from './ProgressPanels';
import { describeWeekDecision } from './weekDecision';

interface ProgressPageProps {
  state: ProgressState;
  onRefresh: () => unknown;
  onRetry: () => unknown;
  /**
   * Passed straight on to the panels; the page sees the pick only when a new `state` comes back.
   */
  onPickWeek: (weekKey: string) => void;
  setDetailMode: (mode: DetailMode | null) => void;
  /** Whether a weekly report is due, on the button that opens it. */
  reportBadge: string;
  /** What the report waits for, or empty. */
  reportStatus: string;
  /** The `ProgressPanel` named "report". */
  children: ReactNode;
}

/** The progress tab, drawn from what its store holds. */
export function ProgressPage({
  state,
  onRefresh,
  onRetry,
  onPickWeek,
  setDetailMode,
  reportBadge,
  reportStatus,
  children,
}: ProgressPageProps) {
  // This asks for a user id and not for measurements, so a member without any still gets the
  // heading and the overview. With no id, only someone signed out sees the overview; while loading
  // or after a failure `Standing` has the screen to itself.
  const hasFigures = state.userId !== '';
  const isSignedOut = state.phase.kind === 'signed_out';
  // Used as the workspace's key, so a new value remounts the screen, the panels and the children
  // with all state they hold. `ProgressIntro` stands outside it and is not remounted.
  const turn = useMemberTurn();
  return (
    <>
      {/* The next member finds all panels closed. */}
      <ProgressWorkspace key={turn}>
        <Screen
          refresh={{ refreshing: state.refreshing, onRefresh }}
          footer={
            (hasFigures || isSignedOut) && (
              // Whoever is signed out has the way to the profile as their main action.
              <WeeklyReportButton badge={reportBadge} variant={isSignedOut ? 'secondary' : undefined} />
            )
          }
        >
          {hasFigures ? (
            <ProgressHeading mode={state.mode} label={formatModeRu(state.mode)} />
          ) : (
            <ScreenHeader title="Прогресс" />
          )}
          <Standing state={state} onRetry={onRetry} />
          {(hasFigures || isSignedOut) && (
            <>
              {!!reportStatus && (
                <AppText variant="smallStrong" tone="accent" role="status" aria-live="polite">
                  {reportStatus}
                </AppText>
              )}
              <Overview state={state} />
            </>
          )}
        </Screen>
        <ProgressPanels state={state} onPickWeek={onPickWeek} setDetailMode={setDetailMode} />
        {children}
      </ProgressWorkspace>
      <ProgressIntro />
    </>
  );
}

/** How the last load went: above the figures, or in their place when there are none. */
function Standing({ state, onRetry }: Pick<ProgressPageProps, 'state' | 'onRetry'>) {
  // The order of the checks matters. Signed out comes first, since it too may lack a user id and
  // would otherwise fall through to the endless loading text at the end.
  const { phase, refreshing, userId, selectedWeek } = state;
  if (phase.kind === 'signed_out') return <SignInCard />;
  if (phase.kind === 'failed') {
    // With no user id there is nothing underneath, so the failure takes the full place. With one,
    // the old figures stay and a notice with the same retry goes above them.
    if (!userId) return <LoadFailure title="Ошибка" text={phase.text} onRetry={onRetry} />;
    const action = { label: 'Повторить', onPress: onRetry };
    return <Notice kind="error" title="Ошибка" text={phase.text} action={action} />;
  }
  // Covers every remaining phase, idle included: without a user id nothing has been loaded yet.
  if (!userId) return <Loading text="Загрузка…" />;
  // A pull has its own sign, and on a first visit the decision's card says it.
  const isRetry = phase.kind === 'loading' && !refreshing && selectedWeek;
  // `isRetry` may hold the selected week itself rather than true. When it is false or null React
  // draws nothing, so no explicit return is needed for a quiet, finished load.
  return isRetry && <Notice kind="busy" text="Загрузка…" />;
}

/**
 * Both the text and the button lead to the profile. The text has its own label as a link, so a
 * screen reader hears where it goes instead of the whole paragraph.
 */
function SignInCard() {
  return (
    <Card>
      <Tappable
        role="link"
        aria-label="Открыть профиль для авторизации"
        pressedStyle={{ opacity: 0.72 }}
        onPress={openProfile}
        style={{ gap: space.xs }}
      >
        <AppText variant="subheading">Нужно авторизовать почту</AppText>
        <AppText variant="small" tone="soft">
          Чтобы открыть прогресс, графики, недельные тренды и анализ тела по фото, авторизуйте почту в
          профиле.
        </AppText>
      </Tappable>
      <Button label="Перейти в профиль" onPress={openProfile} />
    </Card>
  );
}

/** Until the first weeks arrive, the newest figures stand for the current one. */
const [CURRENT_WEEK = null] = readHistoryWeeks([{ is_current: true }]);

/**
 * Weight, waist and the other figures come from `overviewFigures`, the strength texts from
 * `strengthTile`, and the props written out after those two spreads win over any of the same name.
 */
function Overview({ state }: { state: ProgressState }) {
  const { phase, selectedWeek, appliedDossier, weeklyDecision } = state;
  // True only while a load runs and no week is selected. A reload with a week at hand keeps its
  // decision on screen.
  const isArriving = phase.kind === 'loading' && !selectedWeek;
  const decision = describeWeekDecision(selectedWeek, appliedDossier, weeklyDecision);
  const { responseTitle, responsePercent } = bodyResponseCard(state);
  return (
    <ProgressOverview
      {...overviewFigures(isArriving ? { ...state, selectedWeek: CURRENT_WEEK } : state)}
      {...strengthTile(state)}
      title={isArriving ? 'Загрузка…' : decision.title}
      summary={isArriving ? '' : decision.summary}
      appliedFrom={decision.appliesFrom}
      before={decision.targetsBefore}
      after={decision.targetsAfter}
      training={isArriving ? '' : decision.training}
      responseTitle={responseTitle}
      responsePercent={responsePercent}
      onStrength={() => router.push('/plan/strength', { withAnchor: true })}
    />
  );
}
