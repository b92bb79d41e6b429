/*
 * Shows the family card of the plan tab: a single button while folded, otherwise a heading, a
 * status badge and one of three bodies. The family itself lives in the tab, while the panel's open
 * flag, busy flag, error, typed code and preview live in the store given as `family`. Each render
 * turns the tab's family into plain facts, and these choose between the head's box, the member's
 * box and the join form. Presses go to the store's actions, whose results come back through the
 * tab's subscription and render the card anew.
 */
import { useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Divider } from '@/ui/Divider';
import { ListRow } from '@/ui/ListRow';
import { Loading } from '@/ui/Loading';
import { Notice } from '@/ui/Notice';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, selectedLook, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { PanelsPlanTab } from '../planTab';
import {
  copyFamilyInviteCode,
  type FamilyPanelState,
  type FamilyPanelStore,
  showFamilyCodeHelp,
} from './createFamilyPanel';
import { familyFacts } from './familyFacts';
import { JoinFamily } from './JoinFamily';

/**
 * `family` has to be built from this same `tab`: its state is made by the tab's `createState`, and
 * the panel hears of changes in both through `tab.subscribe`.
 */
interface FamilyPanelProps {
  tab: PanelsPlanTab;
  family: FamilyPanelStore;
}

/**
 * Both types follow their sources, so a fact added to `familyFacts` reaches the parts without an
 * edit here. `isBusy` is the one piece of panel state that the parts get.
 */
type PartProps = { family: FamilyPanelStore; facts: ReturnType<typeof familyFacts> } & Pick<
  FamilyPanelState,
  'isBusy'
>;

export function FamilyPanel({ tab, family }: FamilyPanelProps) {
  const { familyState, familyStateLoading, familyStateError } = useSyncExternalStore(tab.subscribe, tab.get);
  // The store offers no subscription of its own, so the tab's one serves here with a different
  // getter. React compares what the getter returns by identity, so `family.get` must give the same
  // object until something in it changes.
  const state = useSyncExternalStore(tab.subscribe, family.get);
  const largeText = useLargeText();
  // This early return has to stay below the hooks above. React needs the same hooks in the same
  // order on each render, folded or open.
  if (!state.isOpen) {
    return (
      <Button
        variant="secondary"
        icon="account-group-outline"
        label="Семья"
        onPress={family.openFamilyPanel}
      />
    );
  }
  // A null family state is accepted and counts as no family, which leads to the join form once
  // loading is over.
  const facts = familyFacts(familyState);
  const { isBusy } = state;
  // An action's own error goes before the error of loading the family. While an action runs, the
  // loading error is held back too, so an old failure does not stand beside a request that may put
  // it right.
  const errorText = state.errorText || (isBusy ? '' : familyStateError);

  return (
    <Card>
      <View style={[styles.heading, largeText && styles.stacked]}>
        <View style={!largeText && styles.fill}>
          <AppText variant="subheading" role="heading" aria-level={2}>
            {facts.hasFamily ? 'Семейный рацион' : 'Добавить семью'}
          </AppText>
          <AppText variant="small" tone="muted" numberOfLines={2}>
            {facts.hasFamily
              ? 'Общий список продуктов, разные порции для каждого.'
              : 'Создайте код или войдите по коду главы группы.'}
          </AppText>
        </View>
        <View style={[styles.badge, facts.isNutritionOn && selectedLook]}>
          <AppText variant="meta" tone={facts.isNutritionOn ? 'accent' : 'muted'}>
            {facts.statusText}
          </AppText>
        </View>
      </View>
      <AppText variant="meta" tone="muted">
        Фото, AI-анализ, вес, замеры и прогресс не передаются.
      </AppText>
      {familyStateLoading ? (
        <Loading text="Загружаю семью…" />
      ) : facts.hasFamily ? (
        <>
          {facts.isHead ? (
            <HeadBox family={family} facts={facts} isBusy={isBusy} />
          ) : (
            <MemberBox family={family} isBusy={isBusy} />
          )}
          <Divider />
          <Members family={family} facts={facts} isBusy={isBusy} />
        </>
      ) : (
        <JoinFamily family={family} state={state} />
      )}
      {!!errorText && <Notice kind="error" text={errorText} />}
      <Button variant="quiet" label="Свернуть" onPress={family.closeFamilyPanel} />
    </Card>
  );
}

/**
 * For someone who is in the group without being its head. Leaving asks for confirmation in the
 * store first, so the press itself sends nothing.
 */
function MemberBox({ family, isBusy }: Pick<PartProps, 'family' | 'isBusy'>) {
  return (
    <View style={styles.box}>
      <View>
        <AppText variant="bodyStrong">Вы в семейной группе</AppText>
        <AppText variant="small" tone="muted">
          Код приглашения видит глава группы.
        </AppText>
      </View>
      <Button variant="danger" label="Покинуть семью" disabled={isBusy} onPress={family.leaveFamilyInline} />
    </View>
  );
}

/**
 * For the head of the group: the code, its renewal and, with a count of 1 or 0, the button that
 * gives the code up. With two active members that last part is hidden. When the code is empty, the
 * line says that it is unavailable, and a press on it ends in `copyFamilyInviteCode` without any
 * effect.
 */
function HeadBox({ family, facts: { code, activeCount }, isBusy }: PartProps) {
  return (
    <View style={styles.box}>
      <View style={styles.label}>
        <AppText variant="bodyStrong">Код семьи</AppText>
        <Button
          variant="quiet"
          compact
          label="?"
          aria-label="Что такое код семьи"
          onPress={showFamilyCodeHelp}
        />
      </View>
      <Tappable style={styles.code} onPress={() => copyFamilyInviteCode(code)}>
        <AppText variant={code ? 'subheading' : 'body'} tone={code ? 'text' : 'muted'}>
          {code || 'Код недоступен'}
        </AppText>
        <AppText variant="smallStrong" tone="accent">
          скопировать
        </AppText>
      </Tappable>
      <Button
        variant="secondary"
        label="Обновить код"
        disabled={isBusy}
        onPress={family.regenerateFamilyInviteInline}
      />
      {activeCount <= 1 && (
        <>
          <AppText variant="small" tone="muted">
            Группа распущена. Чтобы вступить в другую группу, удалите свой код главы.
          </AppText>
          <Button
            variant="danger"
            label="Удалить код главы"
            disabled={isBusy}
            onPress={family.deleteOwnerInviteInline}
          />
        </>
      )}
    </View>
  );
}

/**
 * Lists the rows that `familyFacts` has prepared. The heading counts all active members, while the
 * rows stop at four: six members give "Участники · 6" above four rows. A count of 0 is written as
 * 1, with the line about no active members below it. A row without any id falls back to its index
 * as the key.
 */
function Members({ family, facts: { activeCount, rows }, isBusy }: PartProps) {
  return (
    <View>
      <AppText variant="eyebrow" tone="muted">
        Участники · {activeCount || 1}
      </AppText>
      {rows.length === 0 && (
        <AppText variant="small" tone="muted">
          Активных участников пока нет.
        </AppText>
      )}
      {rows.map(({ key, name, role, isRemovable, member }, index) => (
        <ListRow
          key={key || index}
          title={name}
          subtitle={role}
          actions={
            isRemovable && (
              <Button
                variant="quiet"
                compact
                label="Удалить"
                aria-label={`Удалить: ${name}`}
                disabled={isBusy}
                onPress={() => family.removeFamilyMemberInline(member)}
              />
            )
          }
        />
      ))}
    </View>
  );
}

/**
 * `fill` belongs to the row layout, where it gives the texts the width that the badge leaves free.
 * In the stacked column the same flex would act on the height, so the heading leaves it out for
 * large text.
 */
const styles = StyleSheet.create({
  heading: { flexDirection: 'row', alignItems: 'flex-start', gap: space.md },
  stacked: { flexDirection: 'column' },
  fill: { flex: 1 },
  badge: {
    paddingHorizontal: space.md,
    paddingVertical: space.xs,
    borderRadius: radius.pill,
    borderWidth: 1,
    borderColor: lines.soft,
  },
  box: { gap: space.md },
  // The button's touch area reaches into the gaps around the line.
  label: { flexDirection: 'row', alignItems: 'center', marginVertical: -space.sm },
  code: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    columnGap: space.md,
    padding: space.lg,
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: lines.soft,
    backgroundColor: surfaces.selected,
  },
});
