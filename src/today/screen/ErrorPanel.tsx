import { View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { LeadToSignIn } from '@/ui/LeadToSignIn';

/** A refusal comes in the service's own words, which tell a member nothing by themselves. */
const isForMember = (message: string) => /^[А-ЯЁ]/.test(message);

export function ErrorPanel({ message }: { message: string }) {
  return (
    <Card>
      <LeadToSignIn message={message}>
        <View role="alert" aria-live="polite">
          {!isForMember(message) && <AppText tone="danger">Не удалось загрузить день.</AppText>}
          <AppText tone="danger">{message}</AppText>
        </View>
      </LeadToSignIn>
    </Card>
  );
}
