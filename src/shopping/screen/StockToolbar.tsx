import { useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Spinner } from '@/ui/Spinner';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space, surfaces, tones } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { Shopping } from '../createShopping';

interface StockToolbarProps {
  shopping: Shopping;
  isAwaitingAmounts: boolean;
  /** How much of the list's lower end it covers. */
  onCover: (height: number) => void;
}

/** Floats over the list. The tab bar below it already keeps clear of the system's bar. */
export function StockToolbar({ shopping, isAwaitingAmounts, onCover }: StockToolbarProps) {
  const { stock, allocation } = shopping;
  const largeText = useLargeText();
  const isSaving = useSyncExternalStore(stock.subscribe, () => stock.get().isSaving);
  const isLoading = useSyncExternalStore(allocation.subscribe, () => allocation.get().isLoading);
  const disabled = isSaving || isLoading || isAwaitingAmounts;
  const add = { label: 'Добавить', disabled, onPress: () => stock.openInventorySheet('add') };
  const icon = !largeText && <Icon name="shuffle-variant" tone="onAccent" />;

  return (
    <View
      style={styles.toolbar}
      onLayout={({ nativeEvent }) => onCover(nativeEvent.layout.height + space.sm)}
    >
      {/* With large text both words would need a line each, and leave little of the list in sight. */}
      {largeText ? (
        <IconButton icon="plus" tone="accent" {...add} style={styles.square} />
      ) : (
        <Button variant="secondary" icon="plus" {...add} style={styles.button} />
      )}
      <Tappable
        aria-label="Распределить по порциям"
        aria-busy={isLoading}
        disabled={disabled}
        onPress={() => void allocation.previewAllocation()}
        style={[styles.button, styles.primary, isLoading && styles.busy]}
        pressedStyle={styles.pressed}
      >
        {isLoading ? <Spinner tone="onAccent" /> : icon}
        <View>
          <AppText variant={largeText ? 'smallStrong' : 'bodyStrong'} tone="onAccent" centered={largeText}>
            Распределить
          </AppText>
          <AppText variant="meta" tone="onAccent" centered={largeText} style={styles.secondLine}>
            по порциям
          </AppText>
        </View>
      </Tappable>
    </View>
  );
}

const styles = StyleSheet.create({
  toolbar: {
    position: 'absolute',
    left: 14,
    right: 14,
    bottom: space.sm,
    flexDirection: 'row',
    gap: 6,
    padding: 6,
    borderRadius: radius.control + 6,
    borderWidth: 1,
    borderColor: lines.soft,
    backgroundColor: surfaces.raised,
    // The second shadow fills the gap above the tab bar, where a sliver of a row would show.
    boxShadow: `0 0 20px 10px ${surfaces.screen}, 0 ${space.md}px 0 0 ${surfaces.screen}`,
  },
  button: { flexGrow: 1, paddingHorizontal: space.xs },
  square: {
    width: 72,
    height: 'auto',
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: lines.accent,
  },
  primary: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm,
    paddingVertical: space.xs,
    borderRadius: radius.control,
    backgroundColor: tones.accent,
  },
  pressed: { backgroundColor: tones.accentSoft },
  busy: { opacity: 1 },
  secondLine: { marginTop: -space.xxs },
});
