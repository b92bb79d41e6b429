import { createResource } from '@/lib/resource';
import { AppText } from '@/ui/AppText';
import { Notice } from '@/ui/Notice';
import { FundPage } from './FundPage';
import { NO_ACCOUNT_TEXT } from './NativeShareWallet';
import { readShareFund } from './readShareFund';
import { ShareFundCards } from './ShareFundCards';

const fund = createResource(readShareFund);

/** What the member holds in the cooperative, and the way to have it paid out. */
export const CoachingFundScreen = () => (
  <FundPage
    title="Личный паевой фонд"
    back="/(tabs)"
    resource={fund}
    failure="Баланс недоступен. Потяните экран вниз для повторной проверки."
    intro={
      <AppText variant="small" tone="muted">
        Ваш личный паевой фонд — один для всех видов участия. Статус тренера для доступа к нему не требуется.
      </AppText>
    }
  >
    {(value, reload) =>
      value.share.account.exists ? (
        <ShareFundCards key={value.owner} {...value} onSaved={reload} />
      ) : (
        <Notice text={NO_ACCOUNT_TEXT} />
      )
    }
  </FundPage>
);
