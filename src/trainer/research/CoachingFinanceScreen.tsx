import { Fragment } from 'react';
import { HeldPlace } from '@/coaching/kit/HeldPlace';
import { coachingFinance } from '@/coaching/transport/coachingClients';
import { failureText } from '@/lib/failureText';
import { goBack } from '@/ui/goBack';
import { SignInButton } from '@/ui/LeadToSignIn';
import { Loading } from '@/ui/Loading';
import { Notice } from '@/ui/Notice';
import { Screen } from '@/ui/Screen';
import { readShareFund } from '../fund/readShareFund';
import { ShareFundCards } from '../fund/ShareFundCards';
import { usePrivateData } from '../fund/usePrivateData';
import { NativeResearchPackage } from './NativeResearchPackage';

async function readFinances() {
  const [research, fund] = await Promise.all([coachingFinance.research(), readShareFund()]);
  return { research, fund };
}

const RULES = {
  read: readFinances,
  onFailure: (error: unknown) => ({ value: null, message: failureText(error, 'Раздел недоступен.') }),
  signedOutText: 'Войдите в аккаунт заново.',
};

/** What a trainer's work has earned, and the share fund that it goes to. */
export function CoachingFinanceScreen() {
  const { value, message, isLoading, load } = usePrivateData(RULES, '');
  const reload = () => void load();
  return (
    <Screen
      title="Исследования"
      onBack={() => goBack('/(tabs)/more/coaching')}
      refresh={{ refreshing: isLoading && value !== null, onRefresh: reload }}
    >
      {!!message && <Notice kind="error" text={message} action={{ label: 'Повторить', onPress: reload }} />}
      <SignInButton message={message} />
      {!value && isLoading && <Loading text="Загрузка…" />}
      <HeldPlace isEmpty={!value && !message}>
        {value && (
          <Fragment key={value.fund.owner}>
            <NativeResearchPackage owner={value.fund.owner} data={value.research} onSaved={reload} />
            <ShareFundCards {...value.fund} onSaved={reload} />
          </Fragment>
        )}
      </HeldPlace>
    </Screen>
  );
}
