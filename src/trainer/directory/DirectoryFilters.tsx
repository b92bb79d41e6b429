/*
 * Lets a member search trainers by name, order them and narrow them by rating and reviews. The
 * parent owns the applied filter, while this component owns just the text being typed. Submitting
 * the field or pressing a button builds a whole new filter through apply and hands it to onChange;
 * reset alone passes the defaults instead.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Chips } from '@/ui/Chips';
import { SearchField } from '@/ui/SearchField';
import { Segmented } from '@/ui/Segmented';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { defaultDirectoryFilter, type DirectoryFilter, MOST_SEARCH_CHARS, narrows } from './directoryFilter';
import { Strip } from './Strip';

interface DirectoryFiltersProps {
  filter: DirectoryFilter;
  onChange: (filter: DirectoryFilter) => void;
}

/**
 * The const assertion keeps the values as the literals 'rating' and 'reviews' rather than plain
 * strings, so the chosen one can go into the filter's sort.
 */
const ORDERS = [
  { value: 'rating', label: 'Высокие оценки' },
  { value: 'reviews', label: 'Больше отзывов' },
] as const;

/** Each of its buttons also applies the name as it is typed. */
export function DirectoryFilters({ filter, onChange }: DirectoryFiltersProps) {
  // Takes the filter's name on mount only. A later change of filter.q by the parent does not alter
  // the field.
  const [q, setQ] = useState(filter.q);
  const largeText = useLargeText();
  const { sort, minRating, withReviews } = filter;
  // The order of the spreads decides: the typed name replaces the applied one, and the changes
  // come last. With 'An' applied and 'Anna' typed, choosing 'reviews' yields q 'Anna' and sort
  // 'reviews', with the rest unchanged.
  const apply = (changes: Partial<DirectoryFilter> = {}) => onChange({ ...filter, q, ...changes });

  function toggle(choice: 'rated' | 'reviewed') {
    // The chip is a switch over a number: 0 becomes 4, and any other minimum goes back to 0.
    if (choice === 'rated') apply({ minRating: minRating ? 0 : 4 });
    else apply({ withReviews: !withReviews });
  }

  function reset() {
    // The field has its own copy of the name, so resetting the filter alone would leave the old
    // text there, and the next button would apply it again.
    setQ('');
    onChange(defaultDirectoryFilter);
  }

  // The reset button below looks at the applied filter, so text that is typed but not yet applied
  // doesn't bring it up. An order other than 'rating' does, even when nothing is narrowed.
  return (
    <View style={styles.filters}>
      <View style={[styles.search, largeText && styles.stacked]}>
        <SearchField
          label="Поиск тренера по имени"
          value={q}
          maxLength={MOST_SEARCH_CHARS}
          onChangeText={setQ}
          onSubmitEditing={() => apply()}
          style={!largeText && styles.field}
        />
        <Button variant="secondary" label="Найти" onPress={() => apply()} />
      </View>
      <View style={styles.order}>
        <AppText variant="meta" tone="muted">
          Сначала показывать
        </AppText>
        <Segmented
          label="Сначала показывать"
          options={ORDERS.map(({ value, label }) => ({
            value,
            label: value === sort ? `✓ ${label}` : label,
          }))}
          selected={sort}
          onPress={(order) => apply({ sort: order })}
        />
      </View>
      <Strip>
        <Chips
          label="Каких тренеров показывать"
          options={[
            { value: 'rated', label: 'Оценка от 4 ★' },
            { value: 'reviewed', label: 'Только с отзывами' },
          ]}
          selected={[...(minRating ? ['rated' as const] : []), ...(withReviews ? ['reviewed' as const] : [])]}
          onPress={toggle}
        />
      </Strip>
      {(narrows(filter) || sort !== 'rating') && (
        <Button variant="quiet" compact label="Сбросить фильтры" onPress={reset} style={styles.reset} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  filters: { gap: space.sm },
  search: { flexDirection: 'row', gap: space.sm },
  stacked: { flexDirection: 'column' },
  field: { flex: 1 },
  order: { gap: space.xs },
  // Its words begin where the filters do.
  reset: { alignSelf: 'flex-start', marginHorizontal: -space.lg, marginVertical: -space.xs },
});
