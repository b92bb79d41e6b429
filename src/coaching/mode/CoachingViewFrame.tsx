/*
 * Puts a switch between the two views above the page while there is a choice, and hands the bar's
 * height and the view in force down to the page by context. It keeps no choice of its own: a press
 * goes out through `select`, and the switch moves once `personal` comes back changed.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Segmented } from '@/ui/Segmented';
import { space, surfaces } from '@/ui/theme';
import { BarHeight, useInsets } from '@/ui/useInsets';
import { PersonalViewContext } from './personalView';
import type { CoachingViewPreference } from './viewPreference';

interface CoachingViewFrameProps {
  /** The member is coached, and may choose. */
  available: boolean;
  /** What is shown is their own screen. */
  personal: boolean;
  select: (view: CoachingViewPreference) => void;
  /**
   * Seen only along with the bar, under the switch; an empty text draws nothing.
   */
  error: string;
  children: ReactNode;
}

const VIEWS = [
  { value: 'coached', label: 'С тренером' },
  { value: 'personal', label: 'Самостоятельно' },
] as const;

/**
 * The context is true only when both flags are, so `personal` without `available` reaches the page
 * as false.
 */
export function CoachingViewFrame({ available, personal, select, error, children }: CoachingViewFrameProps) {
  const { top } = useInsets();
  // Stays 0 until the first layout. The measured view holds the top inset and the error line too,
  // so the height changes with them.
  const [barHeight, setBarHeight] = useState(0);
  return (
    <View style={styles.frame}>
      {available && (
        <View
          onLayout={({ nativeEvent }) => setBarHeight(nativeEvent.layout.height)}
          style={[styles.bar, { paddingTop: top + space.sm }]}
        >
          <Segmented
            label="Режим"
            options={VIEWS}
            selected={personal ? 'personal' : 'coached'}
            onPress={select}
          />
          {!!error && (
            <AppText variant="meta" tone="muted" aria-live="polite">
              {error}
            </AppText>
          )}
        </View>
      )}
      <BarHeight value={available ? barHeight : null}>
        <PersonalViewContext value={available && personal}>
          <View style={styles.content}>{children}</View>
        </PersonalViewContext>
      </BarHeight>
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flex: 1, backgroundColor: surfaces.screen },
  bar: { gap: space.xs, paddingHorizontal: space.lg, paddingBottom: space.xs },
  content: { flex: 1 },
});
