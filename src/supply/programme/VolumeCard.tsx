import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { ProgressBar } from '@/ui/ProgressBar';
import { radius, space } from '@/ui/theme';
import { quotaAccent } from '../quota/quotaAccent';
import type { SupplyProgram } from '../records/supplyProgram';
import { volumeOf, type VolumeRow } from './programTexts';

export function VolumeCard({ program }: { program: SupplyProgram }) {
  const { label, value, notes, rows, nextWindow } = volumeOf(program);
  return (
    <Card>
      <View style={styles.summary}>
        <View style={styles.ends}>
          <View style={styles.line}>
            <Icon name="chart-donut" size={16} tone="accentSoft" />
            <AppText variant="meta" tone="muted">
              {label}
            </AppText>
          </View>
          {program.period_days !== null && (
            <AppText variant="meta" tone="muted">
              {`${program.period_days} дней`}
            </AppText>
          )}
        </View>
        <AppText variant="subheading" numberOfLines={2}>
          {value}
        </AppText>
        {notes.filter(Boolean).map((note) => (
          <AppText key={note} variant="meta" tone="muted">
            {note}
          </AppText>
        ))}
      </View>
      {rows.map((row) => (
        <Volume key={row.code} row={row} />
      ))}
      {!!nextWindow && (
        <AppText variant="meta" tone="soft">
          {nextWindow}
        </AppText>
      )}
    </Card>
  );
}

function Volume({ row: { code, title, amountLabel, amount, percent, details } }: { row: VolumeRow }) {
  const color = quotaAccent(code);
  return (
    <View style={styles.volume}>
      <View style={styles.ends}>
        <View style={styles.line}>
          <View style={[styles.dot, { backgroundColor: color }]} />
          <AppText variant="smallStrong">{title}</AppText>
        </View>
        <AppText variant="small" tone="muted">
          {`${amountLabel} `}
          <AppText variant="smallStrong" tone="text">
            {amount}
          </AppText>
        </AppText>
      </View>
      <ProgressBar value={percent} max={100} color={color} label={`${title}: ${amountLabel} ${amount}`} />
      <View style={styles.ends}>
        {details.map((text) => (
          <AppText key={text} variant="meta" tone="muted">
            {text}
          </AppText>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  summary: { gap: space.xs },
  line: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  volume: { gap: space.xs },
  ends: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', columnGap: space.md },
  dot: { width: 8, height: 8, borderRadius: radius.pill },
});
