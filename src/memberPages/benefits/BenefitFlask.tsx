/*
 * Draws the member's benefit as a flask with a flame that rises through the tiers, their labels
 * standing beside it. `flaskModel` turns the activity into sorted tiers, a fill between 0 and 1
 * and the next tier to reach. `BenefitFlask` lays these out, `Flame` animates the fill, and
 * `FreshnessRules` opens and closes on its own state.
 */
import { useEffect, useState } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import Svg, { Defs, LinearGradient, Path } from 'react-native-svg';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { gradientStops, useGradientId } from '@/ui/gradients';
import { Tappable } from '@/ui/Tappable';
import { useTextScale } from '@/ui/textScale';
import { lines, radius, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { useReducedMotion } from '@/ui/useReducedMotion';
import { flaskModel } from './flaskModel';
import { date, type MemberActivity, money, percent } from './referralSummary';

const RISE_MS = 700;
const MIN_HEIGHT = 240;
const TIER_HEIGHT = 36;
/** Half a label hangs over each end of the flask. */
const OVERHANG = 30;

export function BenefitFlask({ activity }: { activity: MemberActivity }) {
  const { benefit_bps, fresh_minor, cycle_weight_bps } = activity;
  // The fill counts steps between tiers, not money. With thresholds 0, 100, 300 and 600 and a sum
  // of 200, the steps give 1 + 0.5 + 0 out of 3, so the fill is 0.5. `next` is undefined when no
  // threshold lies above the sum, and the text under the flask then says the highest level is
  // reached.
  const { tiers, fill, next } = flaskModel(activity);
  const benefit = percent(benefit_bps);
  const saved = money(fresh_minor);
  const textScale = useTextScale();
  // The percentage and the sum stand in two lines then.
  const tierHeight = TIER_HEIGHT * textScale * (useLargeText() ? 1.5 : 1);
  // The flask and the column of labels both get this height, so the labels spread along the whole
  // flask. At normal text size six tiers need 216 and are raised to the minimum of 240, while
  // seven need 252 and stretch the flask.
  const height = Math.max(MIN_HEIGHT, tierHeight * tiers.length);

  // The row is taller than its two columns by `OVERHANG` and centres them, which leaves 15 free
  // above and below.
  return (
    <Card variant="hero">
      <View>
        <AppText variant="eyebrow" tone="accentSoft">
          Личная льгота
        </AppText>
        <AppText variant="heading">{`Ваша льгота — ${benefit}`}</AppText>
        <AppText variant="small" tone="soft">
          {`Накоплено ${saved} · свежесть ${percent(cycle_weight_bps)}`}
        </AppText>
      </View>
      <View style={[styles.chart, { height: height + OVERHANG }]}>
        <View
          accessible
          role="img"
          aria-label={`Накопление ${saved}, льгота ${benefit}`}
          style={[styles.flask, { height }]}
        >
          <Flame fill={fill} />
          <View style={styles.reflection} />
        </View>
        <View style={[styles.tiers, { height }]}>
          {tiers.map((tier) => {
            // Matched by the benefit the service reports, not by the sum: the current tier is lit,
            // and tiers below it stay muted although they are passed.
            const isReached = tier.benefit_bps === benefit_bps;
            return (
              <View key={tier.level} style={styles.tier}>
                <AppText
                  variant="smallStrong"
                  tone={isReached ? undefined : 'muted'}
                  style={isReached && styles.reached}
                >
                  {percent(tier.benefit_bps)}
                </AppText>
                <AppText variant="meta" tone="muted">
                  {money(tier.threshold_minor)}
                </AppText>
              </View>
            );
          })}
        </View>
      </View>
      <AppText variant="smallStrong">
        {next
          ? `До ${percent(next.benefit_bps)} осталось ${money(next.threshold_minor - fresh_minor)}`
          : 'Максимальный уровень достигнут'}
      </AppText>
      <FreshnessRules {...activity} />
    </Card>
  );
}

function Flame({ fill }: { fill: number }) {
  const gradientId = useGradientId();
  const isMotionReduced = useReducedMotion();
  // Created once and kept across renders, so a changed fill moves the flame on from where it
  // stands instead of from the bottom.
  const [level] = useState(() => new Animated.Value(0));

  useEffect(() => {
    // Height is a layout property, which the native driver can't animate, so the timing runs in
    // JavaScript. With reduced motion the duration is 0 and the flame takes its level without a
    // visible rise.
    const rise = Animated.timing(level, {
      toValue: fill,
      duration: isMotionReduced ? 0 : RISE_MS,
      easing: Easing.inOut(Easing.ease),
      useNativeDriver: false,
    });
    rise.start();
    // Ends the old rise before the effect starts another on the same value, and also on unmount.
    return () => rise.stop();
  }, [level, fill, isMotionReduced]);

  // Turns the level into a share of the flask's height: 0.5 becomes 50%. The flask packs its
  // content at the bottom, so the flame grows upwards.
  const height = level.interpolate({ inputRange: [0, 1], outputRange: ['0%', '100%'] });
  // With `preserveAspectRatio` set to none the drawing is stretched to the animated height, so a
  // low flame is squashed but keeps its tips. The gradient runs from dark red at the bottom to
  // pale yellow at the top.
  return (
    <Animated.View style={{ height }}>
      <Svg width="100%" height="100%" viewBox="0 0 70 300" preserveAspectRatio="none">
        <Defs>
          <LinearGradient id={gradientId} x1={0} y1={1} x2={0} y2={0}>
            {gradientStops([0, '#bc310c', 1], [55, '#ff8c20', 1], [100, '#ffeda3', 1])}
          </LinearGradient>
        </Defs>
        <Path d="M0 48 Q14 58 18 15 Q38 58 42 0 Q52 44 70 30 L70 300 L0 300 Z" fill={`url(#${gradientId})`} />
        <Path d="M18 300 Q7 175 31 120 Q24 193 49 157 Q62 235 55 300 Z" fill="#ffe59a" opacity={0.55} />
      </Svg>
    </Animated.View>
  );
}

function FreshnessRules({ next_decay_at, freshness_buckets }: MemberActivity) {
  const [isExpanded, setExpanded] = useState(false);
  // A missing date of the next decrease is filtered out of the lines. A bucket without an upper
  // bound is open-ended: from 90 with a weight of 5000 it reads "90–∞ дней · 50% накопления".
  return (
    <View>
      <Tappable aria-expanded={isExpanded} onPress={() => setExpanded(!isExpanded)}>
        <AppText variant="smallStrong" tone="accent">
          {`${isExpanded ? '▾' : '▸'} Как сохранить уровень`}
        </AppText>
      </Tappable>
      {isExpanded && (
        <AppText variant="small" tone="soft">
          {[
            'Одна покупка каждые 30 дней продлевает 100% свежесть накопления.',
            next_decay_at && `Следующее снижение: ${date(next_decay_at)}`,
            ...freshness_buckets.map(
              ({ age_from_days_inclusive: from, age_to_days_exclusive: to, weight_bps }) =>
                `${from}–${to ?? '∞'} дней · ${percent(weight_bps)} накопления`,
            ),
            'Учитывается фактическая оплата с доставкой, без списанных бонусов. Покупка запускает новый цикл свежести. Потерянное накопление не восстанавливается.',
          ]
            .filter(Boolean)
            .join('\n')}
        </AppText>
      )}
    </View>
  );
}

/**
 * Hidden overflow cuts the flame to the rounded flask. The reflection is positioned absolutely, so
 * it lies over the flame without taking room in the layout.
 */
const styles = StyleSheet.create({
  chart: { flexDirection: 'row', alignItems: 'center', gap: space.lg },
  flask: {
    width: 70,
    justifyContent: 'flex-end',
    overflow: 'hidden',
    borderRadius: radius.pill,
    borderWidth: 1,
    borderColor: lines.accent,
    backgroundColor: surfaces.control,
  },
  reflection: {
    position: 'absolute',
    left: 10,
    top: 28,
    bottom: 28,
    width: 3,
    borderRadius: 2,
    backgroundColor: 'rgba(255,255,255,0.22)',
  },
  tiers: { flex: 1, justifyContent: 'space-between' },
  tier: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: space.md },
  reached: { color: '#ffdf8c', textShadowColor: '#fa8b22', textShadowRadius: 10 },
});
