import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { LeadToSignIn } from '@/ui/LeadToSignIn';
import { space } from '@/ui/theme';
import { VmPremiumPanel } from '@/ui/VmPremiumPanel';

/** A message may quote a whole answer of the service, and must not grow over the day. */
const LONGEST_MESSAGE = 120;

/** For a day that could not be loaded, or needs a sign-in. */
export function ErrorPanel({ message }: { message: string }) {
  return (
    <VmPremiumPanel contentStyle={styles.panel}>
      <LeadToSignIn message={message}>
        <Failure message={message} variant="small" />
      </LeadToSignIn>
    </VmPremiumPanel>
  );
}

/** For a day that is on the screen and could not be refreshed. */
export function ErrorLine({ message }: { message: string }) {
  return <Failure message={message} variant="meta" />;
}

/** A refusal comes in the service's own words, which tell a member nothing by themselves. */
function Failure({ message, variant }: { message: string; variant: 'small' | 'meta' }) {
  const text = message.length > LONGEST_MESSAGE ? `${message.slice(0, LONGEST_MESSAGE)}…` : message;
  const isForMember = /^[А-ЯЁ]/.test(text);
  return (
    <View role="alert" aria-live="polite" style={styles.message}>
      <Icon name="alert-circle-outline" size={variant === 'meta' ? 16 : 20} tone="danger" />
      <View style={styles.words}>
        <AppText variant={variant} tone={variant === 'meta' ? 'soft' : 'danger'}>
          {isForMember ? text : 'Не удалось загрузить день.'}
        </AppText>
        {!isForMember && (
          <AppText variant="meta" tone="muted" numberOfLines={1}>
            {text}
          </AppText>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  panel: { gap: space.sm, padding: space.lg },
  message: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  words: { flex: 1 },
});
