import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { SearchField } from '@/ui/SearchField';
import { Segmented } from '@/ui/Segmented';
import { Tappable } from '@/ui/Tappable';
import { space } from '@/ui/theme';
import { animateShoppingLayout } from '../animateShoppingLayout';
import type { Shopping } from '../createShopping';
import { usePicked } from '../usePicked';

const FILTERS = [
  { value: 'open', label: 'Не куплено' },
  { value: 'all', label: 'Все' },
] as const;

const MODES = [
  { value: 'family', label: 'Группа' },
  { value: 'mine', label: 'Мой рацион' },
] as const;

const WEIGHT_HINT = 'В списке только вес для покупки: сырой или сухой продукт.';

function switchFrom<Value>(current: Value, switchTo: (value: Value) => void) {
  return (value: Value) => {
    if (value === current) return;
    animateShoppingLayout();
    switchTo(value);
  };
}

export function ListControls({ shopping: { list, view } }: { shopping: Shopping }) {
  const { filter, search, isHintOpen } = usePicked(view, () => ({ ...view.get(), justTicked: undefined }));
  // Without a family there is only one list.
  const mode = usePicked(list, () => (list.get().context.hasActiveFamily ? list.get().mode : null));
  const hasLongHint = mode === 'mine';
  useEffect(() => {
    if (isHintOpen && !hasLongHint) view.toggleHint();
  }, [isHintOpen, hasLongHint, view]);

  return (
    <View style={styles.controls}>
      <View style={styles.switches}>
        <View style={styles.switch}>
          <Segmented
            label="Какие продукты показывать"
            snug={!!mode}
            options={FILTERS}
            selected={filter}
            onPress={switchFrom(filter, view.setFilter)}
          />
        </View>
        {mode && (
          <View style={styles.switch}>
            <Segmented
              label="Чей список"
              snug
              options={MODES}
              selected={mode}
              onPress={switchFrom(mode, list.switchMode)}
            />
          </View>
        )}
      </View>
      <SearchField label="Поиск продукта" value={search} onChangeText={view.setSearch} />
      {hasLongHint ? (
        <LongHint isOpen={isHintOpen} onToggle={view.toggleHint} />
      ) : (
        <AppText variant="meta" tone="muted" style={styles.inset}>
          {WEIGHT_HINT}
        </AppText>
      )}
    </View>
  );
}

function LongHint({ isOpen, onToggle }: { isOpen: boolean; onToggle: () => void }) {
  function toggle() {
    animateShoppingLayout();
    onToggle();
  }

  return (
    <View style={styles.inset}>
      <Tappable aria-expanded={isOpen} onPress={toggle} style={styles.hint}>
        <AppText variant="meta" tone="muted" style={styles.fill}>
          {WEIGHT_HINT}
        </AppText>
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} tone="accent" />
      </Tappable>
      {isOpen && (
        <AppText variant="small" tone="soft" style={styles.more}>
          Когда группа включена, чтобы менять свой рацион локально, меняйте его прямо в дневном приёме пищи.
          Сейчас «мой рацион» влияет только в недельном списке группы, на индивидуальные запреты установленные
          у вас в профиле, такие как аллергии.
        </AppText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  controls: { gap: space.sm },
  switches: { flexDirection: 'row', flexWrap: 'wrap', rowGap: space.sm, columnGap: space.lg },
  switch: { flexGrow: 1, maxWidth: '100%' },
  inset: { paddingHorizontal: space.xs },
  hint: { flexDirection: 'row', alignItems: 'center', gap: space.xs, marginVertical: -space.sm },
  fill: { flex: 1 },
  more: { marginTop: space.sm },
});
