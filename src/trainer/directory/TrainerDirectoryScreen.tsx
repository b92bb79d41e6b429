/*
 * Puts the directory behind a check of the member's access. While the access is unverified, the
 * directory stays mounted but hidden, and a cover with the same way back lies over it; once
 * verified, the cover goes and the directory is as it was left. Without a known role only the
 * cover is there. The address parameters are parsed here, so the directory gets clean values.
 */
import { StyleSheet, View } from 'react-native';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { useCoachingMode } from '@/coaching/mode/useCoachingMode';
import { addressId, addressText } from '@/lib/addressValues';
import { AppText } from '@/ui/AppText';
import { goBack } from '@/ui/goBack';
import { SignInButton } from '@/ui/LeadToSignIn';
import { Notice } from '@/ui/Notice';
import { Screen } from '@/ui/Screen';
import { useLasting } from '@/ui/useLasting';
import { Directory, UNNOTICED_MS } from './Directory';

interface TrainerDirectoryScreenProps {
  /** "1" opens the member's requests. */
  inbox?: unknown;
  /** The id of the one to show first. */
  inquiry?: unknown;
}

export function TrainerDirectoryScreen({ inbox, inquiry }: TrainerDirectoryScreenProps) {
  // The role is the cached one and may be there before it is verified, so it alone must not make
  // the directory visible.
  const { cachedState: role, verified, message, refresh } = useCoachingMode();
  // Keeps the cover bare during a short check, so its text doesn't flash by. A message skips this
  // wait and shows at once.
  const isNoticed = useLasting(!verified, UNNOTICED_MS);
  const check = () => void refresh();
  return (
    <View style={styles.page}>
      {role && (
        // Kept while the access is in doubt, with all that was opened and typed.
        <View key={role.user_id} aria-hidden={!verified} style={[styles.page, !verified && styles.hidden]}>
          <Directory
            owner={role.user_id}
            isActive={verified}
            onCheck={check}
            accessMessage={message}
            opensInbox={addressText(inbox) === '1'}
            inquiry={addressId(inquiry)}
          />
        </View>
      )}
      {!verified && (
        <View style={StyleSheet.absoluteFill}>
          <Screen title="Рейтинг тренеров" onBack={() => goBack('/(tabs)')}>
            {(isNoticed || !!message) && (
              <>
                {message ? (
                  <Notice kind="warning" text={message} />
                ) : (
                  <AppText tone="soft" aria-live="polite">
                    Проверяем доступ…
                  </AppText>
                )}
                <SignInButton message={message} />
                <EditorAction label="Проверить доступ" onPress={check} />
              </>
            )}
          </Screen>
        </View>
      )}
    </View>
  );
}

/**
 * Opacity hides the directory without unmounting it, and pointerEvents keeps touches from reaching
 * it. The key on user_id does the opposite for another member: everything is mounted anew.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  hidden: { opacity: 0, pointerEvents: 'none' },
});
