/*
 * Draws the anatomy figure as an SVG, with a measuring backdrop behind it and a line and dot for
 * each band over it. The viewBox fixes the drawing in map units, so the width sets only its scale.
 * The backdrop uses those units directly, while the image and the bands share a translated group
 * and use the figure's units: the neck's dot at (505, 265) lands at (655, 293).
 */
import { memo } from 'react';
import { type ImageRequireSource, View } from 'react-native';
import Svg, { Circle, G, Image, Path } from 'react-native-svg';
import { BODY_BANDS, BODY_MAP, type BodyBand, bodyMapHeight } from './bodyMap';

const FIGURE: ImageRequireSource = require('../../../assets/images/body-anatomy.webp');
const OLIVE = '#b3aa7d';

/**
 * Each piece begins with its own M, so they join into one string and a whole set of lines needs a
 * single Path.
 */
const strokes = (count: number, draw: (index: number) => string) =>
  Array.from({ length: count }, (_, index) => draw(index)).join('');

const GRID =
  strokes(11, (column) => `M${column * 120} 0V${BODY_MAP.height}`) +
  strokes(16, (row) => `M0 ${row * 120}H${BODY_MAP.width}`);

/**
 * Ticks run from 100 to 1750, the ends of the two side rails. Every fifth one, counted from the
 * first, is longer. The right-hand ones point inward through a negative length.
 */
const TICKS = strokes(34, (tick) => {
  const y = 100 + 50 * tick;
  const length = tick % 5 === 0 ? 26 : 14;
  return `M18 ${y}h${length}M1182 ${y}h${-length}`;
});

interface BodyMapGraphicProps {
  width: number;
  /** The lit bands, as in "neck,waist". A text, so that typing redraws the map only when the set changes. */
  marked: string;
}

export const BodyMapGraphic = memo(function BodyMapGraphic({ width, marked }: BodyMapGraphicProps) {
  // Keys must match exactly, without spaces. An empty text gives [''], which lights no band.
  const markedKeys = marked.split(',');
  return (
    <View aria-hidden>
      <Svg width={width} height={bodyMapHeight(width)} viewBox={`0 0 ${BODY_MAP.width} ${BODY_MAP.height}`}>
        <G fill="none" stroke={OLIVE} strokeWidth={3}>
          <Path d={GRID} strokeOpacity={0.045} />
          <Circle cx={600} cy={830} r={520} strokeWidth={2} strokeOpacity={0.13} />
          <Path d="M600 60V1780" strokeDasharray="8 12" strokeOpacity={0.12} />
          <Path d="M18 100V1750M1182 100V1750" strokeOpacity={0.3} />
          <Path d={TICKS} strokeOpacity={0.4} />
        </G>
        <G transform={`translate(${BODY_MAP.artX} ${BODY_MAP.artY})`}>
          <Image href={FIGURE} width={887} height={1774} />
          {BODY_BANDS.map((band) => (
            <MeasurementBand key={band.key} band={band} marked={markedKeys.includes(band.key)} />
          ))}
        </G>
      </Svg>
    </View>
  );
});

function MeasurementBand({ band, marked }: { band: BodyBand; marked: boolean }) {
  return (
    <>
      <Path
        d={band.path}
        fill="none"
        stroke={marked ? '#e5cc91' : '#aa996c'}
        strokeWidth={7}
        strokeLinecap="round"
      />
      <Circle cx={band.x} cy={band.y} r={6} fill={marked ? '#f3dda6' : '#b5a174'} />
    </>
  );
}
