/*
 * Draws a row of tabs, one for each layer, and reports the pressed one. The choice is not kept
 * here: the caller passes `value`, and the look changes only when a new one comes back. `Id` ties
 * the options, the value and the callback to one set of ids.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon, type IconName } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, selectedLook, space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';

export interface DossierLayer<Id extends string> {
  id: Id;
  label: string;
  hint: string;
  icon: IconName;
  /** How many entries the layer holds. */
  count: number;
}

interface DossierModeTabsProps<Id extends string> {
  value: Id;
  options: DossierLayer<Id>[];
  onChange: (id: Id) => void;
}

/** Chooses which layer of today's reading is shown. */
export function DossierModeTabs<Id extends string>({ value, options, onChange }: DossierModeTabsProps<Id>) {
  const largeText = useLargeText();
  return (
    <View role="tablist" style={[styles.tabs, largeText && styles.stacked]}>
      {options.map(({ id, label, hint, icon, count }) => {
        // If no option has the id in `value`, no tab looks selected.
        const isActive = id === value;
        // `selectedLook` comes last in the styles so that it wins wherever it overlaps the plain
        // tab. A count of 0 shows as «—», and pressing the selected tab calls `onChange` too.
        return (
          <Tappable
            key={id}
            role="tab"
            aria-selected={isActive}
            aria-label={`Открыть слой досье ${label}`}
            onPress={() => onChange(id)}
            style={[styles.tab, !largeText && styles.equal, isActive && selectedLook]}
          >
            <Icon name={icon} tone={isActive ? 'accent' : 'muted'} />
            <AppText variant="eyebrow" tone={isActive ? 'accent' : 'soft'}>
              {label}
            </AppText>
            <AppText variant="meta" tone="muted" numberOfLines={2}>
              {hint}
            </AppText>
            <AppText variant="eyebrow" tone="muted">
              {count || '—'} сл.
            </AppText>
          </Tappable>
        );
      })}
    </View>
  );
}

/**
 * `equal` shares out the width of the row. It is left off when the tabs are stacked, where flex
 * would share out height instead.
 */
const styles = StyleSheet.create({
  tabs: { flexDirection: 'row', gap: space.sm, marginTop: space.md },
  stacked: { flexDirection: 'column' },
  tab: {
    justifyContent: 'flex-start',
    gap: space.xs,
    padding: space.sm,
    borderWidth: 1,
    borderRadius: radius.row,
    borderColor: lines.soft,
  },
  equal: { flex: 1 },
});
