/*
 * Draws a radio group of two carrier cards, each with a selector, a pickup point line, a button to
 * the carrier's point picker and a total. Everything shown is derived from the one SupplyItemState
 * passed in; the cards keep no state of their own. A press on a selector goes up through onSelect
 * with the carrier's key, while the button navigates to the picker with parameters built from the
 * same state. A carrier needs both an option and a point to be selectable, but only an option for
 * its point to be picked.
 */
import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, selectedLook, space, surfaces, tones } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { choiceIn, participationTotalTextForCarrier, type SupplyItemState } from '../itemView';
import { pickerParamsIn } from '../openParams';
import type { Carrier } from '../returnParams';

/**
 * CarrierCard looks its carrier up here, so the keys have to match the Carrier strings. `as const`
 * keeps the picker paths as literal types instead of widening them to string.
 */
const CARRIERS = {
  fivepost: { name: '5Post', picker: '/supply/pickup-points' },
  ozon: { name: 'Ozon', picker: '/supply/ozon-pickup-points' },
} as const;

interface DeliveryChoiceProps {
  state: SupplyItemState;
  onSelect: (carrier: Carrier) => void;
}

/** Both carriers with their points and prices, side by side. */
export function DeliveryChoice({ state, onSelect }: DeliveryChoiceProps) {
  // With large text the cards are stacked; otherwise they share a row in equal halves. React
  // Native ignores a `false` in a style list, so the conditions below can stand in it directly.
  const largeText = useLargeText();
  return (
    <>
      <AppText variant="small" tone="muted">
        Транспортная компания
      </AppText>
      <View
        role="radiogroup"
        aria-label="Транспортная компания"
        style={[styles.cards, !largeText && styles.pair]}
      >
        {(['fivepost', 'ozon'] as const).map((carrier) => (
          <View key={carrier} style={!largeText && styles.half}>
            <CarrierCard carrier={carrier} state={state} onSelect={() => onSelect(carrier)} />
          </View>
        ))}
      </View>
    </>
  );
}

interface CarrierCardProps {
  carrier: Carrier;
  state: SupplyItemState;
  /**
   * Takes no argument, since DeliveryChoice has already bound the carrier of this card.
   */
  onSelect: () => void;
}

function CarrierCard({ carrier, state, onSelect }: CarrierCardProps) {
  const { name, picker } = CARRIERS[carrier];
  const { option, point } = choiceIn(state).carriers[carrier];
  // Being the carrier in the state is not enough. With state.carrier 'ozon' and no Ozon point,
  // neither card is highlighted or ticked.
  const isApplied = state.carrier === carrier && !!point;
  // `||` also skips empty strings: a point with address_line '' and city 'Казань' shows 'Казань',
  // and a point with neither still reads as chosen.
  const place = point ? point.address_line || point.city || 'ПВЗ выбран' : 'ПВЗ ещё не выбран';
  return (
    <View style={[styles.card, isApplied && selectedLook, !option && styles.unavailable]}>
      <Tappable
        role="radio"
        aria-label={`Применить доставку ${name} к оплате`}
        aria-checked={isApplied}
        disabled={!option || !point}
        onPress={onSelect}
        style={[styles.selector, styles.undimmed]}
      >
        <View style={styles.badge}>
          <AppText variant="smallStrong">{carrier === 'ozon' ? 'OZON' : name}</AppText>
        </View>
        <View style={[styles.mark, !point && styles.unavailable]}>
          <View style={[styles.box, isApplied && styles.ticked]}>
            <Icon name="check" size={16} color={isApplied ? tones.onAccent : 'transparent'} />
          </View>
          {isApplied && (
            <AppText variant="meta" tone="accent">
              Выбран
            </AppText>
          )}
        </View>
      </Tappable>
      <AppText variant="small" tone={point ? 'soft' : 'muted'} numberOfLines={2} style={styles.place}>
        {carrier === 'fivepost' && !option ? 'Недоступно для уровня' : place}
      </AppText>
      <Button
        compact
        variant="secondary"
        label={point ? 'Изменить ПВЗ' : 'Выбрать ПВЗ'}
        aria-label={`${point ? 'Изменить' : 'Выбрать'} ПВЗ ${name}`}
        disabled={!option}
        style={styles.undimmed}
        onPress={() => router.navigate({ pathname: picker, params: pickerParamsIn(state) })}
      />
      <View>
        <AppText variant="meta" tone="muted">
          Итоговый целевой взнос
        </AppText>
        <AppText variant="bodyStrong" numberOfLines={2}>
          {participationTotalTextForCarrier(state, carrier)}
        </AppText>
      </View>
    </View>
  );
}

/**
 * Cards of a pair end up equally tall: the row stretches both halves, `card` grows to fill its
 * half, and `place` takes the spare height inside, which pushes the button and the total down to
 * the same level.
 */
const styles = StyleSheet.create({
  cards: { gap: space.sm },
  pair: { flexDirection: 'row' },
  half: { flex: 1 },
  card: {
    flexGrow: 1,
    gap: space.sm,
    padding: space.md,
    borderRadius: radius.row,
    borderWidth: 1,
    borderColor: lines.soft,
    backgroundColor: surfaces.card,
  },
  unavailable: { opacity: 0.55 },
  // The card is dimmed as a whole, or in the case of a missing point only its mark.
  undimmed: { opacity: 1 },
  selector: { flexDirection: 'row', alignItems: 'flex-start', justifyContent: 'space-between' },
  badge: {
    paddingHorizontal: space.sm,
    paddingVertical: space.xs,
    borderRadius: space.sm,
    backgroundColor: surfaces.control,
  },
  mark: { alignItems: 'center', gap: space.xxs },
  box: { padding: space.xxs, borderRadius: radius.pill, borderWidth: 2, borderColor: lines.control },
  ticked: { borderColor: tones.accent, backgroundColor: tones.accent },
  // The buttons of both cards stand level, whatever the addresses.
  place: { flexGrow: 1 },
});
