import { router, useIsFocused, usePathname } from 'expo-router';
import { type ReactNode, useLayoutEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { IsPutAway } from '@/ui/Overlay';
import { useBackButton } from '@/ui/useBackButton';
import { useLasting } from '@/ui/useLasting';
import { CoachingViewFrame } from '../mode/CoachingViewFrame';
import { useCoachingMode } from '../mode/useCoachingMode';
import { useCoachingView } from '../mode/useCoachingView';
import type { CoachingViewPreference } from '../mode/viewPreference';
import { CheckNotice, EndNotice, ModeBanner, TrainerModeNotice } from './BoundaryNotices';
import { CoachedScreen } from './CoachedScreen';
import type { Ruling, Surface } from './CoachingPlanBoundary';
import { useEnding } from './useEnding';

/** A check that is over sooner locks nothing, and nobody sees it. */
const UNNOTICED_MS = 300;

interface ActiveBoundaryProps {
  surface: Surface;
  /** The own screen of a member without a trainer is drawn by the caller, who is told what becomes of it. */
  onRule: (ruling: Ruling) => void;
  children: ReactNode;
}

export function ActivePlanBoundary({ surface, onRule, children }: ActiveBoundaryProps) {
  const mode = useCoachingMode();
  const { userId, hasTrainer, opensPersonally } = mode;
  const view = useCoachingView(userId);
  const { hasEnded, dismiss } = useEnding(mode);
  // Read by a tab out of sight too, whose own path it isn't then.
  const isDeeper = /^\/plan\/./.test(usePathname());

  const isKnown = mode.cachedState !== null || opensPersonally;
  const isPersonal = view.selected === 'personal';
  const isAstray = hasTrainer && isKnown && !isPersonal && surface === 'plan' && isDeeper;
  const isAlone = isKnown && !hasTrainer && !hasEnded;
  const isLocked = useLasting(mode.visible && !mode.usable && !opensPersonally, UNNOTICED_MS);
  useLayoutEffect(() => onRule({ isAlone, isLocked }), [onRule, isAlone, isLocked]);

  const openPlan = () => router.replace('/plan');
  useBackButton(useIsFocused() && isAstray, openPlan);

  function select(chosen: CoachingViewPreference) {
    view.select(chosen);
    if (surface === 'plan' && isDeeper) openPlan();
  }

  const banner = isKnown && !opensPersonally && mode.visible && (
    <ModeBanner mode={mode} isLocked={isLocked} />
  );
  if (!hasTrainer) {
    if (!isKnown) return <CheckNotice surface={surface} mode={mode} />;
    if (hasEnded) return <EndNotice surface={surface} mode={mode} onDismiss={dismiss} />;
    return <View style={styles.overOwnScreen}>{banner}</View>;
  }
  return (
    <CoachingViewFrame available personal={isPersonal} select={select} error={view.error}>
      {!isKnown && <CheckNotice surface={surface} mode={mode} />}
      {isAstray && <TrainerModeNotice onPress={openPlan} />}
      {isKnown && (
        // Behind the notice it keeps the chosen day and whatever else was opened.
        <View
          key={userId}
          aria-hidden={isLocked || isAstray}
          style={[styles.content, isLocked && styles.locked, isAstray && styles.away]}
        >
          <IsPutAway value={isAstray}>
            {isPersonal ? children : <CoachedScreen surface={surface} owner={userId} />}
          </IsPutAway>
        </View>
      )}
      {banner}
    </CoachingViewFrame>
  );
}

const styles = StyleSheet.create({
  content: { flex: 1 },
  locked: { pointerEvents: 'none' },
  away: { display: 'none' },
  overOwnScreen: { position: 'absolute', left: 0, right: 0, bottom: 0, zIndex: 1 },
});
