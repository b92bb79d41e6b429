/*
 * Draws one nutrient of the day: percent of the target, amount eaten, target, rail and state text.
 * When nothing is known of what was eaten, the figures become dashes and the rail gets undefined
 * instead of a number.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { space } from '@/ui/theme';
import { Dotted, Spread } from '../pieces';
import { Rail } from '../Rail';
import { isOverLimit, type NutrientLine, nutrientStateText, withUnit } from './dayFigures';

export function NutrientRow({ line }: { line: NutrientLine }) {
  // A limited nutrient has its target worded as a ceiling instead of a norm. knownPercent is null
  // when there are no figures to qualify or the composition is known practically in full, and the
  // note is then left out.
  const { title, color, unit, target, limited, eaten, knownPercent } = line;
  const isOver = isOverLimit(line);
  return (
    <View accessible style={styles.row}>
      <Spread>
        <Dotted color={color} variant="bodyStrong">
          {title}
        </Dotted>
        <AppText variant="bodyStrong" tone={isOver ? 'danger' : 'text'}>
          {eaten ? `${eaten.percent}%` : '—'}
        </AppText>
      </Spread>
      <Spread>
        <AppText variant="small" tone="soft">
          {eaten ? withUnit(eaten.total, unit) : 'съедено —'}
        </AppText>
        <AppText variant="small" tone="muted">
          {`${limited ? 'ориентир до' : 'норма'} ${withUnit(target, unit)}`}
        </AppText>
      </Spread>
      <Rail current={eaten?.total} target={target} color={color} overflowRisk={isOver} />
      <Spread>
        <AppText variant="meta" tone={isOver ? 'danger' : 'muted'}>
          {nutrientStateText(line)}
        </AppText>
        {knownPercent !== null && (
          <AppText variant="meta" tone="muted">{`состав известен для ${knownPercent}% веса`}</AppText>
        )}
      </Spread>
    </View>
  );
}

const styles = StyleSheet.create({ row: { gap: space.xxs } });
