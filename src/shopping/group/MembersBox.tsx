import { View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { ListRow } from '@/ui/ListRow';
import type { GroupPanelState, GroupPanelStore } from './createGroupPanel';
import { GroupButton } from './GroupButton';
import { GroupMessage } from './GroupMessage';
import type { MemberRow } from './groupSummary';

const SHOWN_MEMBERS = 5;

interface MembersBoxProps {
  group: GroupPanelStore;
  state: GroupPanelState;
  members: MemberRow[];
}

export function MembersBox({ group, state, members }: MembersBoxProps) {
  return (
    <View>
      <AppText variant="eyebrow" tone="muted">
        Участники · {members.length || 1}
      </AppText>
      {members.length === 0 && (
        <AppText variant="small" tone="muted">
          Активных участников пока нет.
        </AppText>
      )}
      {members.slice(0, SHOWN_MEMBERS).map(({ id, name, role, isRemovable }, index) => (
        <ListRow
          key={id || index}
          title={name}
          subtitle={role}
          actions={
            isRemovable && (
              <GroupButton
                action={`remove ${id}`}
                busy={state.busy}
                variant="quiet"
                compact
                label="Удалить"
                aria-label={`Удалить: ${name}`}
                onPress={() => group.removeMember(id)}
              />
            )
          }
        >
          <GroupMessage state={state} about={[`remove ${id}`]} />
        </ListRow>
      ))}
    </View>
  );
}
