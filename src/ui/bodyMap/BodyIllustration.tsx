/*
 * Draws a body figure with measurements in one of two cards. Given values, it is a map of girths,
 * with labels joined to the figure by lines, or listed under it when text is large; otherwise it
 * shows height and weight beside a smaller figure. Both cards lay a scanning beam over the figure,
 * steered by useBodyScanner, and print their numbers through Figure. The map measures its own
 * width, because labels and lines are placed from it.
 */
import { useState } from 'react';
import { type LayoutChangeEvent, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { AppText, type TextVariant } from '../AppText';
import { Card } from '../Card';
import { useTextScale } from '../textScale';
import { lines, space, surfaces, tones, withOpacity } from '../theme';
import {
  BODY_BANDS,
  bodyLabelPositions,
  bodyMapHeight,
  type BodyValue,
  type BodyValues,
  displayBodyValue,
  LABEL_HEIGHT,
  NO_VALUE,
} from './bodyMap';
import { BodyMapGraphic } from './BodyMapGraphic';
import { BodyScanBeam } from './BodyScanBeam';
import { useBodyScanner } from './useBodyScanner';

/** Larger text no longer fits beside the figure, and stands under it. */
const MAX_SCALE_OF_LABELS = 1.15;
/** Both small enough for the form under the card to begin in sight. */
const START_FIGURE_WIDTH = 120;
/**
 * The figure, its beam, the label positions and the margin beside it are all reckoned from this
 * width; one that differed would pull the lines off the body.
 */
const GIRTH_FIGURE_WIDTH = 148;

interface BodyIllustrationProps {
  /** With these, even empty, the card is the map of girths; without, the starting point. */
  values?: BodyValues;
  height?: BodyValue;
  weight?: BodyValue;
}

/**
 * The cards are separate components, so going from one to the other mounts it afresh, with a new
 * measured width and a new scan.
 */
export function BodyIllustration({ values, height, weight }: BodyIllustrationProps) {
  return values ? <GirthMap values={values} /> : <StartingPoint height={height} weight={weight} />;
}

function StartingPoint({ height, weight }: BodyIllustrationProps) {
  const scan = useBodyScanner();
  return (
    <Card contentStyle={styles.start}>
      <View style={styles.startWords}>
        <AppText variant="eyebrow" tone="accentSoft">
          ВАША СТАРТОВАЯ ТОЧКА
        </AppText>
        <Figure label="РОСТ" value={height} unit="см" variant="title" />
        <Figure label="СТАРТОВЫЙ ВЕС" value={weight} unit="кг" variant="title" />
        <AppText variant="meta" tone="muted">
          Основа для расчёта питания и нагрузки
        </AppText>
      </View>
      <View>
        <BodyMapGraphic width={START_FIGURE_WIDTH} marked="" />
        <BodyScanBeam width={START_FIGURE_WIDTH} {...scan} />
      </View>
    </Card>
  );
}

/**
 * Measured values flow down twice: as marked bands to the graphic and as text to the labels or
 * rows.
 */
function GirthMap({ values }: { values: BodyValues }) {
  const scan = useBodyScanner();
  // A scale of exactly 1.15 still keeps the labels at the sides; 1.2 moves them into rows.
  const labelsFit = useTextScale() <= MAX_SCALE_OF_LABELS;
  // A guess for the first draw, replaced as soon as the layout reports the real width.
  const [width, setWidth] = useState(300);
  // A band counts as filled when its displayed text isn't NO_VALUE, the same test that mutes a
  // figure, so picture, count and text agree. The 5 in the caption is written out and must follow
  // the number of bands.
  const marked = BODY_BANDS.map(({ key }) => key).filter((key) => displayBodyValue(values[key]) !== NO_VALUE);

  function measure({ nativeEvent: { layout } }: LayoutChangeEvent) {
    // A width of 0 is ignored, and so are changes of half a point or less: from 300, 300.4 is
    // dropped and 301 is taken. This spares renders that would move nothing visible.
    if (layout.width > 0 && Math.abs(layout.width - width) > 0.5) setWidth(layout.width);
  }

  return (
    <Card>
      <AppText variant="eyebrow" tone="accentSoft">
        КАРТА ВАШИХ ЗАМЕРОВ
      </AppText>
      <View onLayout={measure}>
        <View style={styles.figure}>
          <BodyMapGraphic width={GIRTH_FIGURE_WIDTH} marked={marked.join(',')} />
          <BodyScanBeam width={GIRTH_FIGURE_WIDTH} {...scan} />
        </View>
        {labelsFit && <Labels width={width} values={values} />}
      </View>
      {!labelsFit && (
        <View>
          {BODY_BANDS.map(({ key, label }) => (
            <Figure key={key} label={label} value={values[key]} unit="см" style={styles.row} />
          ))}
        </View>
      )}
      <AppText variant="meta" tone="muted" centered>
        {`${marked.length} из 5 обхватов · значения вводятся ниже`}
      </AppText>
    </Card>
  );
}

/** At the card's edges, on both sides of the figure in its middle. */
function Labels({ width, values }: { width: number; values: BodyValues }) {
  // Anchors and tops are relative to the figure, so only the x of an anchor needs the margin
  // added; the figure starts at the top of the measured box.
  const labels = bodyLabelPositions(GIRTH_FIGURE_WIDTH);
  // With a width of 300 this is (300 - 148) / 2 = 76 on each side.
  const margin = (width - GIRTH_FIGURE_WIDTH) / 2;
  // Each line runs from its anchor on the body to a label, 22 below the label's top. At a width of
  // 300 it ends at x 64 on the left and at 232 on the right, 6 short of a right label of minimum
  // width, which begins at 238.
  const leaders = labels.map(
    ({ anchorX, anchorY, left, top }) =>
      `M${margin + anchorX} ${anchorY}L${left ? 64 : width - 68} ${top + 22}`,
  );
  // The lines come first, so the labels' nearly opaque background covers any line that runs under
  // them. All lines form one path, as each piece starts with its own move.
  return (
    <>
      <View aria-hidden style={styles.leaders}>
        <Svg width={width} height={bodyMapHeight(GIRTH_FIGURE_WIDTH)}>
          <Path d={leaders.join('')} stroke={tones.accentSoft} strokeWidth={1} strokeOpacity={0.65} />
        </Svg>
      </View>
      {labels.map(({ key, label, left, top }) => (
        <Figure
          key={key}
          label={label}
          value={values[key]}
          unit="см"
          style={[styles.label, left ? styles.left : styles.right, { top }]}
        />
      ))}
    </>
  );
}

interface FigureProps {
  label: string;
  value: BodyValue;
  unit: string;
  variant?: TextVariant;
  style?: StyleProp<ViewStyle>;
}

/**
 * Grouped as one accessible element, so a screen reader gives label, value and unit together.
 */
function Figure({ label, value, unit, variant = 'bodyStrong', style }: FigureProps) {
  // The missing value is recognised by its displayed text, which turns it from the accent to the
  // muted tone.
  const text = displayBodyValue(value);
  return (
    <View accessible style={style}>
      <AppText variant="meta" tone="muted">
        {label.toUpperCase()}
      </AppText>
      <AppText variant={variant} tone={text === NO_VALUE ? 'muted' : 'accent'}>
        {text}
        <AppText variant="meta" tone="muted" style={styles.unit}>{` ${unit}`}</AppText>
      </AppText>
    </View>
  );
}

/**
 * The side labels and the lines are positioned absolutely within the measured box, so the figure
 * alone gives it its height.
 */
const styles = StyleSheet.create({
  start: { flexDirection: 'row', alignItems: 'center', gap: space.xs, paddingRight: space.sm },
  startWords: { flex: 1, gap: space.sm },
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    paddingVertical: space.xs,
    borderBottomWidth: 1,
    borderBottomColor: lines.soft,
  },
  unit: { letterSpacing: 0 },
  figure: { alignSelf: 'center' },
  leaders: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  label: {
    position: 'absolute',
    minHeight: LABEL_HEIGHT,
    justifyContent: 'center',
    backgroundColor: withOpacity(surfaces.card, 0.92),
  },
  // Reaches into the card's margin, or on a narrow phone it would touch the elbow.
  left: { left: -space.xs },
  right: { right: 0, minWidth: 62 },
});
