/*
 * Stands in for content that is loading: a column of plain blocks whose shared opacity swings
 * between 1 and 0.55. The loop runs only while motion isn't reduced, and the group is announced as
 * one progress bar.
 */
import { useEffect, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { easeTo } from './motion';
import { lines, radius, space } from './theme';
import { useReducedMotion } from './useReducedMotion';

/**
 * For one half of the breath; fading and returning take it once each.
 */
const BREATH_MS = 900;

/** Blocks as high as the cards that are on their way, so that little moves when those arrive. */
export function Skeleton({
  heights = [120, 64, 64],
  label = 'Загрузка',
}: {
  heights?: readonly number[];
  label?: string;
}) {
  const still = useReducedMotion();
  // Made once by the lazy initialiser, so a render in mid-breath keeps the same value and doesn't
  // restart the loop.
  const [opacity] = useState(() => new Animated.Value(1));

  useEffect(() => {
    if (still) return;
    const breathing = Animated.loop(
      Animated.sequence([easeTo(opacity, 0.55, BREATH_MS), easeTo(opacity, 1, BREATH_MS)]),
    );
    breathing.start();
    return () => breathing.stop();
  }, [still, opacity]);

  return (
    <Animated.View accessible role="progressbar" aria-label={label} style={[styles.blocks, { opacity }]}>
      {heights.map((height, index) => (
        <View key={index} style={[styles.block, { height }]} />
      ))}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  blocks: { gap: space.md },
  block: { borderRadius: radius.row, backgroundColor: lines.track },
});
