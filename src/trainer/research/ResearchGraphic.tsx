import { Animated, StyleSheet, View } from 'react-native';
import Svg, { Circle, G, Path, Text as SvgText } from 'react-native-svg';
import { rub } from '@/coaching/clients/roubles';
import { clamp } from '@/lib/numbers';
import { AppText } from '@/ui/AppText';
import { RingArc } from '@/ui/RingArc';
import { lines, space, surfaces, tones, withOpacity } from '@/ui/theme';
import { useAmbientMotion } from '@/ui/useAmbientMotion';
import { useLargeText } from '@/ui/useLargeText';

const MovingPath = Animated.createAnimatedComponent(Path);
const MovingCircle = Animated.createAnimatedComponent(Circle);

/** From the ward's work into the package. */
const INFLOWS = ['M50 48 Q110 48 129 104', 'M270 48 Q210 48 191 104'];
/** From the package to the Council and the share. */
const OUTFLOWS = ['M129 217 Q110 270 50 273', 'M191 217 Q210 270 270 273'];
const SHEETS = 'M118 137 L145 153 L181 133 L204 146 L170 165 L134 144 M118 149 L145 166 L168 154';

const NODES = [
  { x: 45, y: 44, mark: '1', label: 'Участие', isLit: true },
  { x: 275, y: 44, mark: '+', label: 'Данные', isLit: true },
  { x: 45, y: 274, mark: '2', label: 'Совет', isLit: false },
  { x: 275, y: 274, mark: '3', label: 'Пай', isLit: false },
];

/** A browser would fall back on a serif. */
const FONT = 'Roboto, sans-serif';

interface ResearchGraphicProps {
  /** Kopecks, as the threshold. */
  amount: number;
  threshold: number;
  /** The package may be sent, whatever the amount. */
  ready: boolean;
  closing?: boolean;
}

/** How far the trainer's package has grown, and where it goes. */
export function ResearchGraphic({ amount, threshold, ready, closing = false }: ResearchGraphicProps) {
  const share = threshold > 0 ? clamp(amount / threshold, 0, 1) : 0;
  const percent = Math.round(share * 100);
  const largeText = useLargeText();
  return (
    <View
      accessible
      aria-label={`Накоплено ${rub(amount)}, ${percent} процентов до порога отправки`}
      style={styles.graphic}
    >
      <View style={styles.line}>
        <View style={styles.fact}>
          <AppText variant="eyebrow" tone="muted">
            НАКОПЛЕННОЕ УЧАСТИЕ
          </AppText>
          <AppText variant="title">{rub(amount)}</AppText>
        </View>
        <View style={[styles.fact, !largeText && styles.atEnd]}>
          <AppText variant="eyebrow" tone={ready ? 'accent' : 'muted'}>
            {ready ? 'ГОТОВО К ОТПРАВКЕ' : 'СОБИРАЕТСЯ'}
          </AppText>
          <AppText variant="figure" tone="accent">{`${percent}%`}</AppText>
        </View>
      </View>
      <Drawing share={share} percent={percent} />
      <AppText variant="smallStrong" tone={ready ? 'accent' : 'soft'}>
        {noteOf(ready, closing, Math.max(0, threshold - amount))}
      </AppText>
      <View style={[styles.line, largeText && styles.stacked]}>
        {['1 · Накопление', '2 · Принятие', '3 · Зачисление'].map((step) => (
          <AppText key={step} variant="meta" tone="muted">
            {step}
          </AppText>
        ))}
      </View>
    </View>
  );
}

function noteOf(ready: boolean, closing: boolean, left: number): string {
  if (closing) {
    return ready
      ? 'Остаток готов к отправке после закрытия контура.'
      : 'Доступного остатка для отправки нет.';
  }
  return ready
    ? 'Порог достигнут — проверьте сводку и отправьте пакет.'
    : `До отправки осталось ${rub(left)}`;
}

function Drawing({ share, percent }: { share: number; percent: number }) {
  const phase = useAmbientMotion();
  const glow = phase.interpolate({ inputRange: [0, 0.5, 1], outputRange: [0.015, 0.07, 0.015] });
  const pulse = phase.interpolate({ inputRange: [0, 1], outputRange: [0, -150] });
  return (
    <View aria-hidden style={styles.drawing}>
      <Svg width="100%" height="100%" viewBox="0 0 320 320" fontFamily={FONT}>
        <G fill="none" strokeDasharray="3 7">
          {INFLOWS.map((flow) => (
            <Path key={flow} d={flow} stroke={withOpacity(tones.accent, 0.45)} />
          ))}
          {OUTFLOWS.map((flow) => (
            <Path key={flow} d={flow} stroke={withOpacity(tones.soft, 0.4)} />
          ))}
        </G>
        {INFLOWS.map((flow) => (
          <MovingPath
            key={flow}
            d={flow}
            fill="none"
            stroke={tones.accent}
            strokeWidth={2}
            strokeLinecap="round"
            strokeDasharray="10 140"
            strokeDashoffset={pulse}
          />
        ))}
        <MovingCircle cx={160} cy={160} r={95} fill={tones.accent} fillOpacity={glow} />
        <Circle cx={160} cy={160} r={84} fill={surfaces.card} stroke={lines.track} strokeWidth={5} />
        <RingArc center={160} radius={84} width={5} share={share} stroke={tones.accent} />
        <Path d={SHEETS} fill="none" stroke={tones.accent} strokeWidth={2} strokeLinejoin="round" />
        <SvgText x={160} y={201} fill={tones.text} fontSize={28} fontWeight="bold" textAnchor="middle">
          {`${percent}%`}
        </SvgText>
        <SvgText x={160} y={219} fill={tones.muted} fontSize={9} textAnchor="middle">
          до порога отправки
        </SvgText>
        {NODES.map((node) => (
          <Node key={node.label} {...node} />
        ))}
      </Svg>
    </View>
  );
}

function Node({ x, y, mark, label, isLit }: (typeof NODES)[number]) {
  const color = isLit ? tones.accent : tones.muted;
  return (
    <G>
      <Circle cx={x} cy={y} r={20} fill={surfaces.card} stroke={color} />
      <SvgText x={x} y={y + 5} fill={color} fontSize={14} textAnchor="middle">
        {mark}
      </SvgText>
      <SvgText x={x} y={y + 36} fill={color} fontSize={11} textAnchor="middle">
        {label}
      </SvgText>
    </G>
  );
}

const styles = StyleSheet.create({
  graphic: { gap: space.sm },
  line: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    columnGap: space.md,
  },
  fact: { maxWidth: '100%' },
  atEnd: { alignItems: 'flex-end' },
  stacked: { flexDirection: 'column' },
  drawing: { alignSelf: 'center', width: '100%', maxWidth: 400, aspectRatio: 1, pointerEvents: 'none' },
});
