/*
 * Draws the search part of the pickup screen: a button for the member's position, a city field
 * with suggestions, and a field for street, code or name. It keeps no state of its own. Each
 * keystroke and tap goes to the directory, whose store then gives back the drafts, flags and
 * messages to show. PickupPoints draws the points from the same directory, which is how a filter
 * set here reaches the list and the map.
 */
import { useSyncExternalStore } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { ListRow } from '@/ui/ListRow';
import { Notice } from '@/ui/Notice';
import { TextField } from '@/ui/TextField';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { FivepostDirectory } from './createFivepostDirectory';

/** By position, or by a city and what is known of the point. */
export function PickupFilter({ directory }: { directory: FivepostDirectory }) {
  // With large text the second field's long label moves out of the field, where it would not fit.
  const largeText = useLargeText();
  // The directory's functions are passed on detached, here and to the fields, so they must not
  // rely on `this`. React also needs get to return the same object until something changes, or it
  // would render without end.
  const state = useSyncExternalStore(directory.subscribe, directory.get);
  // A suggestion's count may be null, which is not the same as zero: null shows a bare 'ПВЗ',
  // while 0 shows '0 ПВЗ' and 12 shows '12 ПВЗ'. Titles serve as row keys, so they must differ
  // within one list.
  const { locating, cityDraft, streetDraft, citiesLoading, citySuggestions, filterMessage } = state;

  // Shared by the search key of both fields and the button, so each of them also puts the keyboard
  // away and uncovers the results.
  function apply() {
    Keyboard.dismiss();
    directory.applyFilters();
  }

  return (
    <Card>
      <View style={styles.block}>
        <Button
          compact
          variant="secondary"
          style={styles.wide}
          icon="crosshairs-gps"
          label={locating ? 'Определяем местоположение…' : 'Определить моё местоположение'}
          busy={locating}
          onPress={() => void directory.loadNearby()}
        />
        <AppText variant="meta" tone="muted">
          Геолокация включается только после нажатия и не меняет фильтры города и улицы.
        </AppText>
      </View>
      <View style={styles.block}>
        <TextField
          label="Город"
          labelInside
          placeholder="Начните вводить город"
          value={cityDraft}
          onChangeText={directory.setCityDraft}
          autoCorrect={false}
          returnKeyType="search"
          onSubmitEditing={apply}
        />
        {citiesLoading && (
          <AppText variant="small" tone="muted" role="status">
            Ищем города…
          </AppText>
        )}
        {state.citySuggestionsVisible && citySuggestions.length > 0 && (
          <View role="group" aria-label="Найденные города">
            {citySuggestions.map((suggestion) => (
              <ListRow
                key={suggestion.title}
                title={suggestion.title}
                value={suggestion.count === null ? 'ПВЗ' : `${suggestion.count} ПВЗ`}
                onPress={() => {
                  // A tap on a row doesn't submit the field, so the keyboard has to be closed here
                  // as well.
                  Keyboard.dismiss();
                  directory.chooseCity(suggestion);
                }}
              />
            ))}
          </View>
        )}
        <TextField
          label="Улица, код или название ПВЗ"
          labelInside={!largeText}
          // As a placeholder it would lose its end.
          accessibilityHint="Начните вводить улицу, код или название ПВЗ"
          value={streetDraft}
          onChangeText={directory.setStreetDraft}
          autoCorrect={false}
          returnKeyType="search"
          onSubmitEditing={apply}
        />
        {!!filterMessage && <Notice kind="warning" text={filterMessage} />}
        <Button variant="secondary" label="Применить сейчас" onPress={apply} />
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({ block: { gap: space.sm }, wide: { alignSelf: 'stretch' } });
