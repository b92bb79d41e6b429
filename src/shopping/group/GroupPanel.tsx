import { useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { Appear } from '@/ui/Appear';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Divider } from '@/ui/Divider';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { useOnForeground } from '@/ui/useOnForeground';
import { animateShoppingLayout } from '../animateShoppingLayout';
import type { Shopping } from '../createShopping';
import { usePicked } from '../usePicked';
import type { GroupPanelState, GroupPanelStore } from './createGroupPanel';
import { GroupButton } from './GroupButton';
import { GroupMessage } from './GroupMessage';
import { type GroupFacts, groupSummary, inviteCodeOf, memberRows } from './groupSummary';
import { InviteCodeBox } from './InviteCodeBox';
import { JoinBox } from './JoinBox';
import { MembersBox } from './MembersBox';

interface PartProps {
  group: GroupPanelStore;
  state: GroupPanelState;
  facts: GroupFacts;
}

export function GroupPanel({ shopping: { list, group } }: { shopping: Shopping }) {
  const facts = usePicked(list, (): GroupFacts => {
    const { family, mode, context } = list.get();
    return { family, mode, context };
  });
  const state = useSyncExternalStore(group.subscribe, group.get);
  // The code was sent from another app, and somebody may have joined with it meanwhile.
  useOnForeground(() => facts.family?.has_family && !facts.context.hasActiveFamily && list.askFamily());

  return (
    <Card contentStyle={styles.card}>
      <GroupRow group={group} state={state} facts={facts} />
      {state.expanded && (
        <Appear style={styles.panel}>
          <AppText variant="small" tone="muted">
            Фото, AI-анализ, вес, замеры и прогресс не передаются.
          </AppText>
          <GroupChoices group={group} state={state} facts={facts} />
        </Appear>
      )}
    </Card>
  );
}

function GroupRow({ group, state: { expanded }, facts }: PartProps) {
  const largeText = useLargeText();
  const { line, tag } = groupSummary(facts);
  const icon = facts.context.hasActiveFamily ? 'account-group-outline' : 'account-plus-outline';

  function toggle() {
    animateShoppingLayout();
    group.toggle();
  }

  return (
    <Tappable aria-expanded={expanded} style={styles.row} onPress={toggle}>
      {!largeText && <Icon name={icon} tone="accent" />}
      <View style={[styles.words, !largeText && styles.sideBySide]}>
        <View style={styles.title}>
          <AppText variant="smallStrong">Группа</AppText>
          <AppText variant="meta" tone="muted" numberOfLines={1}>
            {line}
          </AppText>
        </View>
        <AppText variant="smallStrong" tone="accent">
          {tag}
        </AppText>
      </View>
      <Icon name={expanded ? 'chevron-up' : 'chevron-down'} tone="muted" />
    </Tappable>
  );
}

function GroupChoices({ group, state, facts }: PartProps) {
  const { busy } = state;
  const { family, context } = facts;

  // No answer is not "no group": a member of one would be invited to found another.
  if (!family)
    return (
      <>
        <GroupButton
          action="load"
          busy={busy}
          variant="secondary"
          label="Загрузить группу"
          onPress={group.load}
        />
        <GroupMessage state={state} about={['load']} />
      </>
    );

  if (family.has_family !== true) {
    const label = busy ? 'Создаю...' : 'Создать код группы';
    return (
      <>
        <GroupButton
          action="create"
          busy={busy}
          variant={state.preview ? 'secondary' : 'primary'}
          label={label}
          onPress={group.create}
        />
        <GroupMessage state={state} about={['create']} />
        <Divider />
        <JoinBox group={group} state={state} />
      </>
    );
  }

  const members = memberRows(facts);
  return (
    <>
      {context.isHead ? (
        <InviteCodeBox
          group={group}
          state={state}
          code={inviteCodeOf(family)}
          isAlone={members.length <= 1}
        />
      ) : (
        <>
          <View>
            <AppText variant="bodyStrong">Вы в группе</AppText>
            <AppText variant="small" tone="muted">
              Код приглашения видит глава группы.
            </AppText>
          </View>
          <GroupButton
            action="leave"
            busy={busy}
            variant="danger"
            label="Покинуть группу"
            onPress={group.leave}
          />
          <GroupMessage state={state} about={['leave']} />
        </>
      )}
      <Divider />
      <MembersBox group={group} state={state} members={members} />
    </>
  );
}

const styles = StyleSheet.create({
  card: { gap: 0, padding: 0 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    paddingHorizontal: space.lg,
    paddingVertical: 6,
  },
  words: { flex: 1 },
  sideBySide: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: space.sm },
  title: { flexShrink: 1 },
  panel: { gap: space.lg, padding: space.lg, paddingTop: 0 },
});
