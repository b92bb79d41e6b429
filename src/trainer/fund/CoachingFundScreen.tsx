import { HeldPlace } from '@/coaching/kit/HeldPlace';
import { failureText } from '@/lib/failureText';
import { AppText } from '@/ui/AppText';
import { goBack } from '@/ui/goBack';
import { SignInButton } from '@/ui/LeadToSignIn';
import { Loading } from '@/ui/Loading';
import { Notice } from '@/ui/Notice';
import { Screen } from '@/ui/Screen';
import { NO_ACCOUNT_TEXT } from './NativeShareWallet';
import { readShareFund } from './readShareFund';
import { ShareFundCards } from './ShareFundCards';
import { usePrivateData } from './usePrivateData';

const RULES = {
  read: readShareFund,
  onFailure: (error: unknown) => ({
    value: null,
    message: failureText(error, 'Баланс недоступен. Потяните экран вниз для повторной проверки.'),
  }),
  signedOutText: 'Войдите в аккаунт заново.',
};

/** What the member holds in the cooperative, and the way to have it paid out. */
export function CoachingFundScreen() {
  const { value: fund, message, isLoading, load } = usePrivateData(RULES, '');
  const reload = () => void load();
  return (
    <Screen
      title="Личный паевой фонд"
      onBack={() => goBack('/(tabs)')}
      refresh={{ refreshing: isLoading && fund !== null, onRefresh: reload }}
    >
      <AppText variant="small" tone="muted">
        Ваш личный паевой фонд — один для всех видов участия. Статус тренера для доступа к нему не требуется.
      </AppText>
      {!!message && <Notice kind="error" text={message} action={{ label: 'Повторить', onPress: reload }} />}
      <SignInButton message={message} />
      {!fund && isLoading && <Loading text="Загрузка…" />}
      <HeldPlace isEmpty={!fund && !message}>
        {fund?.share.account.exists && <ShareFundCards key={fund.owner} {...fund} onSaved={reload} />}
        {fund && !fund.share.account.exists && <Notice text={NO_ACCOUNT_TEXT} />}
      </HeldPlace>
    </Screen>
  );
}
