import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Dialog } from '@/ui/Dialog';
import { IconButton } from '@/ui/IconButton';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { GroupPanelState, GroupPanelStore } from './createGroupPanel';
import { GroupButton } from './GroupButton';
import { GroupMessage } from './GroupMessage';

interface InviteCodeBoxProps {
  group: GroupPanelStore;
  state: GroupPanelState;
  code: string;
  isAlone: boolean;
}

export function InviteCodeBox({ group, state, code, isAlone }: InviteCodeBoxProps) {
  const [isHelpOpen, setHelpOpen] = useState(false);
  const closeHelp = () => setHelpOpen(false);
  const largeText = useLargeText();
  const copied = <GroupMessage state={state} about={['copy']} />;

  return (
    <View style={styles.box}>
      <View style={styles.heading}>
        <AppText variant="bodyStrong" style={styles.label}>
          Код группы
        </AppText>
        <IconButton
          icon="information-outline"
          label="Как добавить участника"
          onPress={() => setHelpOpen(true)}
        />
      </View>
      {/* With large text the panel opens with the code at the screen's lower edge. */}
      {largeText && copied}
      <Tappable style={styles.pill} onPress={group.copyCode}>
        <AppText variant={code ? 'subheading' : 'body'} tone={code ? 'text' : 'muted'}>
          {code || 'Код недоступен'}
        </AppText>
        <AppText variant="smallStrong" tone="accent">
          скопировать
        </AppText>
      </Tappable>
      {!largeText && copied}
      <GroupButton
        action="renew"
        busy={state.busy}
        variant="secondary"
        label="Обновить код"
        onPress={group.renewCode}
      />
      <GroupMessage state={state} about={['renew']} />
      {isAlone && (
        <>
          <AppText variant="small" tone="muted">
            Группа распущена. Чтобы вступить в другую группу, удалите свой код главы.
          </AppText>
          <GroupButton
            action="dissolve"
            busy={state.busy}
            variant="danger"
            label="Удалить код главы"
            onPress={group.confirmHeadCodeDeletion}
          />
          <GroupMessage state={state} about={['dissolve']} />
        </>
      )}
      <Dialog
        open={isHelpOpen}
        icon="account-plus-outline"
        title="Как добавить участника"
        message="Передайте этот код человеку, которого хотите добавить. Он введёт код у себя в закупке и присоединится к группе."
        footer={<Button label="Понятно" onPress={closeHelp} />}
        onClose={closeHelp}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  box: { gap: space.md },
  // The button's touch area reaches into the gaps around the line.
  heading: { flexDirection: 'row', alignItems: 'center', marginVertical: -space.sm },
  label: { flexShrink: 1 },
  pill: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    columnGap: space.md,
    paddingHorizontal: space.lg,
    paddingVertical: space.lg,
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: lines.soft,
    backgroundColor: surfaces.selected,
  },
});
