import { StyleSheet, View } from 'react-native';
import { type JsonRecord, readText } from '@/lib/read';
import { AppText } from '@/ui/AppText';
import { FoodIcon } from '@/ui/FoodIcon';
import { IconButton } from '@/ui/IconButton';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { RationActions } from '../builder/createRationBuilder';
import { displayAmount } from '../values/amounts';
import { fmt, getFoodImageUri, macroForItem, macroLine } from '../values/foodValues';
import { MacroFigures } from './MacroFigures';

interface RationItemRowProps {
  item: JsonRecord;
  index: number;
  busy: boolean;
  actions: RationActions;
}

export function RationItemRow({ item, index, busy, actions }: RationItemRowProps) {
  const largeText = useLargeText();
  const name = readText(item.name);
  const macros = macroForItem(item);

  return (
    <View role="listitem" style={styles.row}>
      <View style={styles.line}>
        <Tappable
          aria-label={`${name}, ${macroLine(macros)}`}
          onPress={() => actions.openMealDetail(index)}
          style={styles.food}
        >
          {!largeText && <FoodIcon name={name} imageUri={getFoodImageUri(item)} />}
          <AppText variant="bodyStrong" numberOfLines={2} style={styles.fill}>
            {name}
          </AppText>
        </Tappable>
        <IconButton
          icon="dots-vertical"
          tone="muted"
          label={`Действия: ${name}`}
          disabled={busy}
          onPress={() => actions.showItemMenu(item)}
        />
      </View>
      <View style={[styles.line, styles.amounts, largeText && styles.stacked]}>
        <View style={styles.figures}>
          <AppText variant="smallStrong" tone="soft">{`${fmt(macros.kcal)} ккал`}</AppText>
          <MacroFigures macros={macros} variant="meta" />
        </View>
        <View style={styles.stepper}>
          <IconButton
            icon="minus"
            tone="accent"
            label={`Меньше: ${name}`}
            disabled={busy}
            onPress={() => actions.changeItemAmount(item, -1)}
          />
          <AppText variant="bodyStrong" centered aria-live="polite" style={styles.amount}>
            {displayAmount(item)}
          </AppText>
          <IconButton
            icon="plus"
            tone="accent"
            label={`Больше: ${name}`}
            disabled={busy}
            onPress={() => actions.changeItemAmount(item, 1)}
          />
        </View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { paddingLeft: space.md, paddingBottom: space.sm, borderTopWidth: 1, borderTopColor: lines.soft },
  line: { flexDirection: 'row', alignItems: 'center' },
  food: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: space.md },
  fill: { flex: 1 },
  amounts: { flexWrap: 'wrap', justifyContent: 'space-between', gap: space.xs, paddingRight: space.sm },
  // Left to wrap, the stepper would change lines under the finger as the figures grow.
  stacked: { flexDirection: 'column', flexWrap: 'nowrap', alignItems: 'flex-start' },
  figures: { maxWidth: '100%' },
  stepper: {
    flexDirection: 'row',
    alignItems: 'center',
    borderRadius: radius.pill,
    backgroundColor: surfaces.control,
  },
  amount: { minWidth: 56, fontVariant: ['tabular-nums'] },
});
