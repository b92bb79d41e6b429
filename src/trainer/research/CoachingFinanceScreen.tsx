import { coachingFinance } from '@/coaching/transport/coachingClients';
import { failureText } from '@/lib/failureText';
import { ownIdentity } from '@/lib/session/ownIdentity';
import { goBack } from '@/ui/goBack';
import { Loading } from '@/ui/Loading';
import { Notice } from '@/ui/Notice';
import { Screen } from '@/ui/Screen';
import { NativeResearchPackage } from './NativeResearchPackage';
import { usePrivateData } from './usePrivateData';

async function readFinances() {
  const owner = await ownIdentity();
  const [research, share, bank] = await Promise.all([
    coachingFinance.research(),
    coachingFinance.share(),
    coachingFinance.bank(),
  ]);
  return { owner, research, share, bank };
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
      {!value && isLoading && <Loading text="Загрузка…" />}
      {value && <Finances {...value} onSaved={reload} />}
    </Screen>
  );
}

type FinancesProps = Awaited<ReturnType<typeof readFinances>> & { onSaved: () => void };

function Finances({ owner, research, onSaved }: FinancesProps) {
  return (
    <>
      <NativeResearchPackage key={owner} owner={owner} data={research} onSaved={onSaved} />
    </>
  );
}
