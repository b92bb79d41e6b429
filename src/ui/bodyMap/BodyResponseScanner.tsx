/*
 * Shows a percent and a title with a small figure that a beam sweeps over. The hook owns the
 * motion; its position and running flag are spread into the beam, which lies over the graphic in
 * one clipped box. Both must get the same width, because the beam turns figure rows into offsets
 * by it and would otherwise drift from the drawing.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '../AppText';
import { Card } from '../Card';
import { space } from '../theme';
import { useLargeText } from '../useLargeText';
import { NO_VALUE } from './bodyMap';
import { BodyMapGraphic } from './BodyMapGraphic';
import { BodyScanBeam } from './BodyScanBeam';
import { useBodyScanner } from './useBodyScanner';

const MAP_WIDTH = 112;

interface BodyResponseScannerProps {
  /** With its sign, as in "84%"; empty while there is nothing to judge by. */
  percent: string;
  title: string;
}

export function BodyResponseScanner({ percent, title }: BodyResponseScannerProps) {
  const scan = useBodyScanner();
  const largeText = useLargeText();
  // An empty percent gives a muted dash and the waiting line. "0%" is a non-empty text, so it
  // counts as a result.
  return (
    <Card contentStyle={!largeText && styles.row}>
      <View style={styles.map}>
        <BodyMapGraphic width={MAP_WIDTH} marked="" />
        <BodyScanBeam width={MAP_WIDTH} {...scan} />
      </View>
      <View style={styles.words}>
        <AppText variant="eyebrow" tone="accentSoft">
          ОТКЛИК ТЕЛА
        </AppText>
        <AppText variant="display" tone={percent ? 'accent' : 'muted'}>
          {percent || NO_VALUE}
        </AppText>
        <AppText variant="bodyStrong">{title}</AppText>
        {!percent && (
          <AppText variant="small" tone="muted">
            Оценка ожидает факты
          </AppText>
        )}
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: space.lg },
  map: { alignSelf: 'center', width: MAP_WIDTH, overflow: 'hidden' },
  words: { flexShrink: 1, gap: space.xs },
});
