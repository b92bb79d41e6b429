import { useEffect, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Chips } from '@/ui/Chips';
import { Icon } from '@/ui/Icon';
import { Segmented } from '@/ui/Segmented';
import { Tappable } from '@/ui/Tappable';
import { TextField } from '@/ui/TextField';
import { space } from '@/ui/theme';
import { animateShoppingLayout } from '../animateShoppingLayout';
import type { ListMode } from '../list/listState';
import type { ListView } from '../listView';

const FILTERS = [
  { value: 'open', label: 'Не куплено' },
  { value: 'all', label: 'Все' },
] as const;

const MODES = [
  { value: 'family', label: 'Группа' },
  { value: 'mine', label: 'Мой рацион' },
] as const;

const WEIGHT_HINT = 'В списке только вес для покупки: сырой или сухой продукт.';

interface ListControlsProps {
  view: ListView;
  /** Null without a family, when there is only one list. */
  mode: ListMode | null;
  onSwitchMode: (mode: ListMode) => void;
}

function switchFrom<Value>(current: Value, switchTo: (value: Value) => void) {
  return (value: Value) => {
    if (value === current) return;
    animateShoppingLayout();
    switchTo(value);
  };
}

export function ListControls({ view, mode, onSwitchMode }: ListControlsProps) {
  const { filter, search, isHintOpen } = useSyncExternalStore(view.subscribe, view.get);
  const hasLongHint = mode === 'mine';
  useEffect(() => {
    if (isHintOpen && !hasLongHint) view.toggleHint();
  }, [isHintOpen, hasLongHint, view]);

  return (
    <View style={styles.controls}>
      <Segmented
        label="Какие продукты показывать"
        options={FILTERS}
        selected={filter}
        onPress={switchFrom(filter, view.setFilter)}
      />
      {mode && (
        <Chips label="Чей список" options={MODES} selected={mode} onPress={switchFrom(mode, onSwitchMode)} />
      )}
      <TextField
        label="Поиск продукта"
        labelInside
        placeholder="Поиск продукта"
        icon="magnify"
        returnKeyType="search"
        autoCorrect={false}
        value={search}
        onChangeText={view.setSearch}
      />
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
  inset: { paddingHorizontal: space.xs },
  hint: { flexDirection: 'row', alignItems: 'center', gap: space.xs, marginVertical: -space.sm },
  fill: { flex: 1 },
  more: { marginTop: space.sm },
});
