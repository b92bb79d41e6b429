/*
 * Lays out the body of the enrollment form, from the quota and the choices down to the summary and
 * the conditions. The choices themselves live in the store: they are read from the state through
 * choiceIn, and a press goes back as a call on the item. The only thing held here is one ribbon
 * shared by the tier cards, which has to be moved together with the selection. The delivery and
 * result cards get a deferred copy of the state, so they can lag briefly behind the rest.
 */
import { StyleSheet, View } from 'react-native';
import { type ReactNode, useDeferredValue } from 'react';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Chips } from '@/ui/Chips';
import { ListRow } from '@/ui/ListRow';
import { Notice } from '@/ui/Notice';
import { space } from '@/ui/theme';
import { useOnFocus } from '@/ui/useOnFocus';
import { useRibbon } from '@/ui/useRibbon';
import type { SupplyItemDetail } from '../../records/supplyItemDetail';
import type { SupplyPaymentOption } from '../../records/supplyTier';
import type { SupplyItemStore } from '../createSupplyItem';
import { filterSupplyFlavorsByMode, normalizeSupplyFlavorMode, type SupplyFlavorMode } from '../flavorMode';
import { choiceIn, type SupplyItemState } from '../itemView';
import { supplyProductDetails } from '../productDetails';
import { DeliveryChoice } from './DeliveryChoice';
import { LevelOverview } from './LevelOverview';
import { QuotaSummary } from './QuotaSummary';
import { ResultCard } from './ResultCard';
import { SupplyComposition } from './SupplyComposition';
import { SupplyEnrollmentSubmitPanel } from './SupplyEnrollmentSubmitPanel';
import { TierCard } from './TierCard';

interface ItemContentProps {
  /**
   * Some of its methods are handed on as bare callbacks, such as item.selectCarrier, so they must
   * not rely on `this`.
   */
  item: SupplyItemStore;
  state: SupplyItemState;
  /**
   * Passed apart from the state because the screen has already narrowed its content to the ready
   * case; nothing here has to deal with loading or failure.
   */
  detail: SupplyItemDetail;
  /** How far down the conditions of the enrollment stand. */
  onConditionsLayout: (top: number) => void;
}

export function ItemContent({ item, state, detail, onConditionsLayout }: ItemContentProps) {
  // These are resolved records and not ids. The flavour, the tier and the payment can each be
  // absent, and the sections below then show a hint or no selection.
  const { flavor, tiers, tier, payments, payment } = choiceIn(state);
  // The same normalized mode filters the flavours in Composition and in FlavorChoice, so the two
  // work from one list.
  const flavorMode = normalizeSupplyFlavorMode(state.params.flavorMode);
  // The prices are drawn right after the choice itself, which has to be there at once.
  const settled = useDeferredValue(state);
  // One for all levels: only the chosen one can be open.
  const details = useRibbon();
  useOnFocus(details.collapse);

  // Serves the chips of LevelOverview. The ribbon belongs to no particular tier, so if it stayed
  // open, the newly picked level would show its details unasked.
  function pickTier(tierId: string) {
    details.collapse();
    item.selectParticipationTier(tierId);
  }

  // The tiers on offer depend on the flavour, so the details are closed before the list under them
  // can change.
  function pickFlavor(flavorId: string) {
    details.collapse();
    item.selectFlavor(flavorId);
  }

  // `wasSelected` is what the card showed before this press. Pressing the selected card toggles
  // its details. Pressing another one opens them for that level: with the first level open, a
  // press on the second calls open(), then selects it, and the panel appears under the second.
  function unfoldTier(tierId: string, wasSelected: boolean) {
    if (wasSelected) details.toggle();
    else details.open();
    // Also runs when the press only folded the details, so the store can receive the id that is
    // already selected.
    item.selectParticipationTier(tierId);
  }

  // The fragment matters: onLayout reports y relative to the parent view, so wrapping these parts
  // in another View would change what onConditionsLayout gets. The key on Composition closes it
  // again when the item or the mode changes, while picking a flavour leaves it as it is.
  return (
    <>
      {state.membership === 'guest' && (
        <Notice
          icon="shield-lock-outline"
          title="Заполните профиль до конца"
          text="Просмотр открыт. Для оплаты завершите профиль и оформление членства."
          action={{ label: 'Заполнить профиль', onPress: item.openMembershipEntry }}
        />
      )}
      <QuotaSummary detail={detail} />
      <LevelOverview
        detail={detail}
        flavor={flavor}
        tiers={tiers}
        selectedTierId={state.selectedTierId}
        onPick={pickTier}
      />
      <Composition key={`${detail.item.id}:${flavorMode}`} detail={detail} flavorMode={flavorMode} />
      <FlavorChoice
        detail={detail}
        flavorMode={flavorMode}
        selected={state.selectedFlavorId}
        onPick={pickFlavor}
      />

      <Section title="Уровень участия">
        {!flavor && <Hint text="Сначала выберите вкус." />}
        {flavor && tiers.length === 0 && (
          <Hint text="Для выбранного вкуса пока нет доступных уровней участия." />
        )}
        {flavor &&
          tiers.map((each) => (
            <TierCard
              key={each.id}
              tier={each}
              isSelected={each.id === tier?.id}
              details={details}
              onPress={unfoldTier}
            />
          ))}
      </Section>

      <Section title="Выбор доставки">
        <DeliveryChoice state={settled} onSelect={item.selectCarrier} />
      </Section>

      <PaymentChoice
        isTierChosen={!!tier}
        payments={payments}
        selected={payment?.id}
        onPick={item.selectPayment}
      />

      <ResultCard state={settled} detail={detail} />
      <SupplyEnrollmentSubmitPanel
        state={state}
        detail={detail}
        onToggleRules={item.toggleRules}
        onLayout={({ nativeEvent }) => onConditionsLayout(nativeEvent.layout.y)}
      />
    </>
  );
}

// The parts below are components of their own, and take what stays the same from one choice to the next: only what
// a choice changes is drawn anew.

interface FlavorProps {
  detail: SupplyItemDetail;
  flavorMode: SupplyFlavorMode | null;
}

function Composition({ detail: { item, program }, flavorMode }: FlavorProps) {
  // Takes the first flavour that fits the mode, not the selected one, so the text stays put while
  // flavours are tried. With no match, `flavor` is undefined and is passed on as such.
  const [flavor] = filterSupplyFlavorsByMode(item.flavors, flavorMode);
  return <SupplyComposition details={supplyProductDetails(item, flavor, program.info)} />;
}

interface FlavorChoiceProps extends FlavorProps {
  selected: string;
  onPick: (flavorId: string) => void;
}

function FlavorChoice({ detail, flavorMode, selected, onPick }: FlavorChoiceProps) {
  const flavors = filterSupplyFlavorsByMode(detail.item.flavors, flavorMode);
  // Returning null here drops the heading as well. Section can't do that by itself, since it draws
  // its title whatever its children are.
  if (flavors.length === 0 || flavorMode === 'plain') return null;
  return (
    <Section title="Предпочтение вкуса">
      <Chips
        label="Предпочтение вкуса"
        options={flavors.map(({ id, title }) => ({ value: id, label: title }))}
        selected={selected}
        onPress={onPick}
      />
    </Section>
  );
}

interface PaymentChoiceProps {
  /**
   * Separates the two empty cases: no tier chosen yet, or a chosen tier that has no way to pay.
   */
  isTierChosen: boolean;
  payments: SupplyPaymentOption[];
  /**
   * Undefined while no payment is settled; no row is marked then.
   */
  selected?: string;
  onPick: (paymentId: string) => void;
}

/**
 * The three conditions exclude each other, so exactly one body is shown: the hint to choose a
 * tier, the hint that nothing is available, or the list.
 */
function PaymentChoice({ isTierChosen, payments, selected, onPick }: PaymentChoiceProps) {
  return (
    <Section title="Способ оплаты">
      {!isTierChosen && <Hint text="Сначала выберите уровень участия." />}
      {isTierChosen && payments.length === 0 && (
        <Hint text="Для выбранного уровня нет доступного способа оплаты." />
      )}
      {isTierChosen && payments.length > 0 && (
        <Card contentStyle={styles.rows}>
          <View role="radiogroup" aria-label="Способ оплаты">
            {payments.map(({ id, title, subtitle }) => (
              <ListRow
                key={id}
                title={title}
                subtitle={subtitle}
                selected={id === selected}
                onPress={() => onPick(id)}
              />
            ))}
          </View>
        </Card>
      )}
    </Section>
  );
}

function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View style={styles.section}>
      <AppText variant="subheading" role="heading" aria-level={2}>
        {title}
      </AppText>
      {children}
    </View>
  );
}

const Hint = ({ text }: { text: string }) => <Notice text={text} />;

const styles = StyleSheet.create({
  rows: { paddingVertical: space.sm },
  section: { gap: space.sm, paddingTop: space.sm },
});
