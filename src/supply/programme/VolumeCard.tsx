/*
 * Draws the volume of a programme as a card. The texts and rows come ready from volumeOf; the card
 * adds the period, drops empty notes, gives each row a bar and ends with the next window if there
 * is one.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { space } from '@/ui/theme';
import { AmountRow } from '../quota/AmountRow';
import type { SupplyProgram } from '../records/supplyProgram';
import { volumeOf } from './programTexts';

export function VolumeCard({ program }: { program: SupplyProgram }) {
  // A running quota and the profile's maximum arrive in the same shape, so nothing below asks
  // which of them it shows.
  const { label, value, notes, rows, nextWindow } = volumeOf(program);
  // Codes and texts double as React keys, so codes must differ between rows and details within a
  // row. The words before the amounts see to the latter: zero used of a zero limit still gives two
  // different texts.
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
      {rows.map(({ code, title, amountLabel, amount, percent, details }) => (
        <AmountRow
          key={code}
          kind={code}
          title={title}
          caption={amountLabel}
          amount={amount}
          value={percent}
          max={100}
        >
          <View style={styles.ends}>
            {details.map((text) => (
              <AppText key={text} variant="meta" tone="muted">
                {text}
              </AppText>
            ))}
          </View>
        </AmountRow>
      ))}
      {!!nextWindow && (
        <AppText variant="meta" tone="soft">
          {nextWindow}
        </AppText>
      )}
    </Card>
  );
}

/**
 * Both pairs of texts share `ends`, which wraps, so a second text that finds no room moves to the
 * next line.
 */
const styles = StyleSheet.create({
  summary: { gap: space.xs },
  line: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  ends: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', columnGap: space.md },
});
