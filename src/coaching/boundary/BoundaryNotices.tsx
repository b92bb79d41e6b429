import { router } from 'expo-router';
import { StyleSheet } from 'react-native';
import { Appear } from '@/ui/Appear';
import { EmptyState } from '@/ui/EmptyState';
import { LeadToSignIn } from '@/ui/LeadToSignIn';
import { Notice } from '@/ui/Notice';
import { Screen } from '@/ui/Screen';
import { space, surfaces } from '@/ui/theme';
import { useLasting } from '@/ui/useLasting';
import { EditorAction } from '../kit/EditorAction';
import type { useCoachingMode } from '../mode/useCoachingMode';
import type { Surface } from './CoachingPlanBoundary';

type Mode = ReturnType<typeof useCoachingMode>;

const UNNOTICED_MS = 300;
const CHECK_AGAIN = 'Повторить проверку';

const SURFACES = {
  today: { title: 'Сегодня', route: '/', onward: 'Продолжить самостоятельно' },
  plan: { title: 'План', route: '/plan', onward: 'Открыть самостоятельный план' },
  progress: { title: 'Прогресс', route: '/progress', onward: 'Продолжить самостоятельно' },
} as const;

/** While nobody knows whose screen to show, or it takes a sign-in to find out. */
export function CheckNotice({ surface, mode: { message, refresh } }: { surface: Surface; mode: Mode }) {
  const isSlow = useLasting(!message, UNNOTICED_MS);
  // A session that can't be read may be damaged for good, and then only a new sign-in helps.
  const needsSignIn = /Войдите в аккаунт|сессию аккаунта/.test(message);
  const notice = <Notice kind={message ? 'warning' : 'busy'} text={message || 'Проверяем режим…'} />;
  return (
    <Screen title={SURFACES[surface].title}>
      {(!!message || isSlow) && (
        <Appear style={styles.notice}>
          {needsSignIn ? <LeadToSignIn message={message}>{notice}</LeadToSignIn> : notice}
          <EditorAction variant="quiet" label={CHECK_AGAIN} onPress={() => void refresh()} />
        </Appear>
      )}
    </Screen>
  );
}

interface EndNoticeProps {
  surface: Surface;
  mode: Mode;
  onDismiss: () => void;
}

export function EndNotice({ surface, mode: { verified, message, refresh }, onDismiss }: EndNoticeProps) {
  const { route, onward } = SURFACES[surface];
  const isInDoubt = useLasting(!verified, UNNOTICED_MS);

  function goOn() {
    onDismiss();
    router.replace(route);
  }

  return (
    <Screen>
      <EmptyState
        icon="account-heart-outline"
        title="Сопровождение сейчас не действует"
        text="История и последние цели сохранены."
      >
        {!!message && <Notice kind="warning" text={message} />}
        <EditorAction variant="primary" label={onward} disabled={isInDoubt} onPress={goOn} />
        {isInDoubt && <EditorAction label={CHECK_AGAIN} onPress={() => void refresh()} />}
      </EmptyState>
    </Screen>
  );
}

/** In the trainer's view the plan has one screen. */
export function TrainerModeNotice({ onPress }: { onPress: () => void }) {
  return (
    <Screen>
      <EmptyState
        icon="dumbbell"
        title="Режим тренера"
        text="Ваше питание и назначения находятся во вкладке «План»."
      >
        <EditorAction variant="primary" label="К режиму тренера" onPress={onPress} />
      </EmptyState>
    </Screen>
  );
}

/** Stands under the content, so that nothing moves as it comes and goes. */
export function ModeBanner({ mode: { message, refresh }, isLocked }: { mode: Mode; isLocked: boolean }) {
  if (!message && !isLocked) return null;
  return (
    <Appear style={styles.banner}>
      {message ? (
        <Notice
          kind="warning"
          text={message}
          action={{ label: CHECK_AGAIN, onPress: () => void refresh() }}
        />
      ) : (
        <Notice kind="busy" text="Проверяем актуальность режима…" />
      )}
    </Appear>
  );
}

const styles = StyleSheet.create({
  notice: { gap: space.md },
  banner: { padding: space.sm, backgroundColor: surfaces.screen },
});
