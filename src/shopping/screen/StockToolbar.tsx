import { StyleSheet, View } from 'react-native';
import { useSyncExternalStore } from 'react';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Spinner } from '@/ui/Spinner';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space, surfaces, tones } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { Shopping } from '../createShopping';

export function StockToolbar({ shopping: { list, stock, allocation } }: { shopping: Shopping }) {
  const largeText = useLargeText();
  const isAwaitingAmounts = useSyncExternalStore(list.subscribe, () => list.get().isAwaitingAmounts);
  const isSaving = useSyncExternalStore(stock.subscribe, () => stock.get().isSaving);
  const isLoading = useSyncExternalStore(allocation.subscribe, () => allocation.get().isLoading);
  const disabled = isSaving || isLoading || isAwaitingAmounts;
  const add = { label: 'Добавить', disabled, onPress: () => stock.openInventorySheet('add') };

  return (
    <View style={styles.toolbar}>
      {/* With large text both words would need a line each, and leave little of the list in sight. */}
      {largeText ? (
        <IconButton icon="plus" tone="accent" {...add} style={styles.square} />
      ) : (
        <Button variant="secondary" compact icon="plus" {...add} style={styles.half} />
      )}
      <Tappable
        aria-label="Распределить по порциям"
        aria-busy={isLoading}
        disabled={disabled}
        onPress={() => void allocation.previewAllocation()}
        style={[styles.half, styles.allocate, isLoading && styles.busy]}
        pressedStyle={styles.pressed}
      >
        {isLoading && <Spinner tone="onAccent" />}
        {!isLoading && !largeText && <Icon name="shuffle-variant" tone="onAccent" />}
        <View>
          <AppText variant={largeText ? 'meta' : 'smallStrong'} tone="onAccent" centered={largeText}>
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
    flexDirection: 'row',
    gap: space.sm,
    paddingHorizontal: space.lg,
    paddingVertical: 6,
    borderTopWidth: 1,
    borderTopColor: lines.soft,
    backgroundColor: surfaces.screen,
  },
  half: { flex: 1, paddingHorizontal: space.xs },
  square: {
    width: 72,
    height: 'auto',
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: lines.accent,
  },
  allocate: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm,
    borderRadius: radius.control,
    backgroundColor: tones.accent,
  },
  pressed: { backgroundColor: tones.accentSoft },
  busy: { opacity: 1 },
  secondLine: { marginTop: -space.xxs },
});
