import { use, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { editorStyle } from '@/coaching/kit/editorStyle';
import { Loading } from '@/ui/Loading';
import { Notice } from '@/ui/Notice';
import { IsPutAway } from '@/ui/Overlay';
import type { Refresh } from '@/ui/PullToRefresh';
import { Screen } from '@/ui/Screen';
import { useLasting } from '@/ui/useLasting';
import type { OpenWard, WardDirectory, WardDirectoryState } from './createWardDirectory';
import { NativeWardProfile } from './NativeWardProfile';
import { NativeWorkoutManager } from './NativeWorkoutManager';
import { wardName, wardTitle } from './wardTitle';

interface WardWorkspaceProps {
  owner: string;
  ward: OpenWard;
  state: WardDirectoryState;
  directory: WardDirectory;
  refresh?: Refresh;
  refreshKey: number;
}

/** By then the ward's name has scrolled away. */
const NAME_HEIGHT = 56;

export function WardWorkspace({ owner, ward, state, directory, refresh, refreshKey }: WardWorkspaceProps) {
  const { card, detail, profile, isReady } = ward;
  const { day, message } = state;
  const [isNameAway, setNameAway] = useState(false);
  const isSlow = useLasting(!isReady && !message);
  // After a failed check an open editor would lie over the button for the next one.
  const isPutAway = use(IsPutAway) || (!isReady && !!message);
  return (
    <Screen
      title={isNameAway ? wardName(card) : 'Подопечные'}
      onBack={directory.closeWard}
      refresh={refresh}
      onScroll={({ nativeEvent }) => setNameAway(nativeEvent.contentOffset.y > NAME_HEIGHT)}
    >
      {isSlow && <Loading text="Проверяем доступ к подопечному…" />}
      {!!message && (
        <Notice
          kind="warning"
          text={message}
          action={{ label: 'Повторить проверку', onPress: directory.refresh }}
        />
      )}
      <View aria-hidden={!isReady} style={[editorStyle.section, !isReady && styles.hidden]}>
        {detail && (
          <NativeWardProfile
            key={`${card.user_id} ${detail.alias_revision}`}
            owner={owner}
            detail={detail}
            profile={profile}
            revision={card.revision}
            title={wardTitle(card)}
            onSaved={directory.refresh}
            onRemoved={() => directory.removeWard(card.user_id)}
          />
        )}
        <IsPutAway value={isPutAway}>
          <NativeWorkoutManager
            key={card.user_id}
            owner={owner}
            ward={card.user_id}
            initialDay={day}
            refreshKey={refreshKey}
            hidden={!isReady}
          />
        </IsPutAway>
      </View>
    </Screen>
  );
}

const styles = StyleSheet.create({ hidden: { opacity: 0, pointerEvents: 'none' } });
