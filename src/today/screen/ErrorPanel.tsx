import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { LeadToSignIn } from '@/ui/LeadToSignIn';
import { RefreshFailureLine } from '@/ui/RefreshFailure';
import { space } from '@/ui/theme';
import { VmPremiumPanel } from '@/ui/VmPremiumPanel';

/** A message may quote a whole answer of the service, and must not grow over the day. */
const LONGEST_MESSAGE = 120;

/** A refusal comes in the service's own words, which tell a member nothing by themselves. */
const isForMember = (message: string) => /^[А-ЯЁ]/.test(message);

const shortened = (message: string) =>
  message.length > LONGEST_MESSAGE ? `${message.slice(0, LONGEST_MESSAGE)}…` : message;

/** For a day that could not be loaded, or needs a sign-in. */
export function ErrorPanel({ message }: { message: string }) {
  return (
    <VmPremiumPanel contentStyle={styles.panel}>
      <LeadToSignIn message={message}>
        <View role="alert" aria-live="polite" style={styles.message}>
          <Icon name="alert-circle-outline" tone="danger" />
          <View style={styles.words}>
            <AppText variant="small" tone="danger">
              {isForMember(message) ? shortened(message) : 'Не удалось загрузить день.'}
            </AppText>
            {!isForMember(message) && (
              <AppText variant="meta" tone="muted" numberOfLines={1}>
                {shortened(message)}
              </AppText>
            )}
          </View>
        </View>
      </LeadToSignIn>
    </VmPremiumPanel>
  );
}

/** For a day that is on the screen and could not be refreshed. */
export function ErrorLine({
  message,
  ...retry
}: {
  message: string;
  onRetry: () => void;
  retrying: boolean;
}) {
  return <RefreshFailureLine text={isForMember(message) ? shortened(message) : undefined} {...retry} />;
}

const styles = StyleSheet.create({
  panel: { gap: space.sm, padding: space.lg },
  message: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  words: { flex: 1 },
});
