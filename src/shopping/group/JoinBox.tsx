import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Notice } from '@/ui/Notice';
import { TextField } from '@/ui/TextField';
import { space } from '@/ui/theme';
import type { GroupPanelState, GroupPanelStore } from './createGroupPanel';
import { GroupButton } from './GroupButton';
import { GroupMessage } from './GroupMessage';

export function JoinBox({ group, state }: { group: GroupPanelStore; state: GroupPanelState }) {
  const { busy, code, preview } = state;
  return (
    <View style={styles.box}>
      <View>
        <AppText variant="bodyStrong">Войти по коду</AppText>
        <AppText variant="small" tone="muted">
          Вставьте сюда код для объединения в группу.
        </AppText>
      </View>
      <TextField
        label="Код группы"
        labelInside
        placeholder="FAM-..."
        autoCapitalize="characters"
        autoCorrect={false}
        value={code}
        onChangeText={group.setCode}
        onSubmitEditing={group.checkCode}
      />
      {preview ? (
        <>
          <Notice
            kind="success"
            title="Группа найдена"
            text={`Активных участников: ${preview.activeCount ?? '—'}`}
          />
          <GroupButton action="join" busy={busy} label="Присоединиться" onPress={group.join} />
        </>
      ) : (
        <GroupButton
          action="check"
          busy={busy}
          variant="secondary"
          label="Проверить код"
          onPress={group.checkCode}
        />
      )}
      <GroupMessage state={state} about={['check', 'join']} />
    </View>
  );
}

const styles = StyleSheet.create({ box: { gap: space.md } });
