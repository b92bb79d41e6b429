import type { ReactNode } from 'react';
import { router } from 'expo-router';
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
import { bodyResponseCard } from '../bodyResponse';
import { overviewFigures } from '../overviewFigures';
import { formatModeRu } from '../planGoal';
import type { DetailMode, ProgressPhase, ProgressState } from '../progressState';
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
  onPickWeek: (weekKey: string) => void;
  setDetailMode: (mode: DetailMode | null) => void;
  /** Whether a weekly report is due, on the button that opens it. */
  reportBadge: string;
  /** What the last report has come to, or empty. */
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
  const hasFigures = state.userId !== '';
  return (
    <>
      {/* The next member finds all panels closed. */}
      <ProgressWorkspace key={state.userId}>
        <Screen
          refresh={{ refreshing: state.refreshing, onRefresh }}
          footer={hasFigures && <WeeklyReportButton badge={reportBadge} />}
        >
          {hasFigures ? (
            <ProgressHeading mode={state.mode} label={formatModeRu(state.mode)} />
          ) : (
            <ScreenHeader title="Прогресс" />
          )}
          <Standing phase={state.phase} hasFigures={hasFigures} onRetry={onRetry}>
            {!!reportStatus && (
              <AppText variant="smallStrong" tone="accent" role="status" aria-live="polite">
                {reportStatus}
              </AppText>
            )}
            <Overview state={state} />
          </Standing>
        </Screen>
        <ProgressPanels state={state} onPickWeek={onPickWeek} setDetailMode={setDetailMode} />
        {children}
      </ProgressWorkspace>
      <ProgressIntro />
    </>
  );
}

interface StandingProps {
  phase: ProgressPhase;
  hasFigures: boolean;
  onRetry: () => unknown;
  /** Once there are figures, they stay whatever a load comes to. */
  children: ReactNode;
}

function Standing({ phase, hasFigures, onRetry, children }: StandingProps) {
  if (phase.kind === 'signed_out') {
    return (
      <>
        <SignInCard />
        {children}
      </>
    );
  }
  if (phase.kind === 'failed') {
    if (!hasFigures) return <LoadFailure title="Ошибка" text={phase.text} onRetry={onRetry} />;
    return (
      <>
        <Notice
          kind="error"
          title="Ошибка"
          text={phase.text}
          action={{ label: 'Повторить', onPress: onRetry }}
        />
        {children}
      </>
    );
  }
  return hasFigures ? children : <Loading text="Загрузка…" />;
}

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

function Overview({ state }: { state: ProgressState }) {
  const decision = describeWeekDecision(state.selectedWeek, state.appliedDossier, state.weeklyDecision);
  const { responseTitle, responsePercent } = bodyResponseCard(state);
  return (
    <ProgressOverview
      {...overviewFigures(state)}
      {...strengthTile(state)}
      title={decision.title}
      summary={decision.summary}
      appliedFrom={decision.appliesFrom}
      before={decision.targetsBefore}
      after={decision.targetsAfter}
      training={decision.training}
      responseTitle={responseTitle}
      responsePercent={responsePercent}
      onStrength={() => router.push('/plan/strength')}
    />
  );
}
