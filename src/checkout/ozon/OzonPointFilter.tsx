/*
 * Draws the search controls above the list of Ozon points. It keeps no state: texts, suggestions
 * and notices come from the picker's state, and every input goes back through a method of the
 * picker, which does the waiting and searching. The street field depends on a chosen town, so it
 * disappears as soon as the member edits the town, which clears the choice.
 */
import { Keyboard, StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { IconButton } from '@/ui/IconButton';
import { ListRow } from '@/ui/ListRow';
import { Segmented } from '@/ui/Segmented';
import { TextField } from '@/ui/TextField';
import { space } from '@/ui/theme';
import type { OzonPicker } from './createOzonPicker';
import type { OzonPickerState } from './ozonPickerState';

/**
 * `as const` keeps the values as the literals 'city' and 'nearby', as setMode takes no other
 * strings.
 */
const MODES = [
  { value: 'city', label: 'Выбрать город' },
  { value: 'nearby', label: 'Рядом со мной' },
] as const;

interface FilterProps {
  /**
   * Its methods are handed over as bare handlers, which works because they use the variables of
   * createOzonPicker and not `this`.
   */
  picker: OzonPicker;
  state: OzonPickerState;
}

/** By town and street, or round the member. */
export function OzonPointFilter({ picker, state }: FilterProps) {
  // Switching to 'nearby' doesn't look for the position yet; findRoundMember does, and it runs
  // from the button alone.
  return (
    <Card>
      <Segmented label="Как искать" options={MODES} selected={state.mode} onPress={picker.setMode} />
      {state.mode === 'city' ? (
        <>
          <CityField picker={picker} state={state} />
          {!!state.city && <StreetField picker={picker} state={state} />}
        </>
      ) : (
        <View style={styles.block}>
          <Button
            variant="secondary"
            icon="crosshairs-gps"
            label="Определить моё местоположение"
            onPress={picker.findRoundMember}
          />
          <AppText variant="meta" tone="muted">
            Геолокация включается только после нажатия кнопки и не нужна для выбора по городу.
          </AppText>
        </View>
      )}
    </Card>
  );
}

/**
 * A town is found by the search key or button, which submit the typed text, or by a tap on a
 * suggestion. The button needs two characters without outer spaces, the picker's own minimum; the
 * search key has no such bar and gets the picker's error text instead.
 */
function CityField({ picker, state }: FilterProps) {
  const { cityText, cityError, city, citySuggestions, isCitySubmitted, loaded, errorText } = state;
  // A failed load sets `loaded` too, so the error has to be ruled out. `city` is part of the
  // condition so that TypeScript knows it isn't null where its name is shown.
  const isListed = city && loaded && !errorText;
  return (
    <View style={styles.block}>
      <View style={styles.line}>
        <TextField
          label="Город"
          labelInside
          placeholder="Начните вводить город"
          autoCorrect={false}
          returnKeyType="search"
          value={cityText}
          onChangeText={picker.setCityText}
          onSubmitEditing={picker.submitCityQuery}
          style={styles.field}
        />
        <IconButton
          icon="magnify"
          label="Найти город"
          tone="accent"
          busy={isCitySubmitted}
          disabled={cityText.trim().length < 2}
          onPress={() => {
            // Makes room for the suggestions or points that the search brings.
            Keyboard.dismiss();
            picker.submitCityQuery();
          }}
          style={styles.find}
        />
      </View>
      {!!cityError && (
        <AppText role="alert" aria-live="polite" variant="small" tone="danger">
          {cityError}
        </AppText>
      )}
      {citySuggestions.map((suggestion) => (
        <ListRow
          key={suggestion.id}
          title={suggestion.name}
          subtitle={suggestion.region}
          value="Показать ПВЗ"
          onPress={() => {
            Keyboard.dismiss();
            // The whole suggestion goes along and not just its name: its coordinates are what
            // tells the town from its namesakes.
            picker.chooseSuggestion(suggestion);
          }}
        />
      ))}
      {isListed && (
        <AppText variant="small" tone="muted" role="status">
          ПВЗ загружены для города {city.name}.
        </AppText>
      )}
    </View>
  );
}

/**
 * There is no button: each change goes to the picker, which searches after a pause in the typing.
 */
function StreetField({ picker, state }: FilterProps) {
  // The status line prefers the running search, then its notice, then the count. That count is of
  // the points listed now, so a town with more pages can still show 50.
  const { streetDraft, streetNotice, wantedStreet, list } = state;
  return (
    <View style={styles.block}>
      <TextField
        label="Улица или адрес"
        labelInside
        autoCorrect={false}
        returnKeyType="search"
        placeholder="Например, улица Ленина"
        value={streetDraft}
        onChangeText={picker.setStreetDraft}
        onSubmitEditing={picker.repeatStreetSearch}
      />
      <AppText variant="small" tone="muted" role="status" aria-live="polite">
        {wantedStreet ? 'Уточняем адрес…' : streetNotice || `Найдено на странице: ${list.points.length}`}
      </AppText>
    </View>
  );
}

/**
 * The field takes the width that the button leaves, and the negative margin moves the button
 * outwards by one step.
 */
const styles = StyleSheet.create({
  block: { gap: space.sm },
  line: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
  field: { flex: 1 },
  find: { marginRight: -space.sm },
});
