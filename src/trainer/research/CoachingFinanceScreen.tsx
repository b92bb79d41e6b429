import { Fragment } from 'react';
import { coachingFinance } from '@/coaching/transport/coachingClients';
import { createResource } from '@/lib/resource';
import { FundPage } from '../fund/FundPage';
import { readShareFund } from '../fund/readShareFund';
import { ShareFundCards } from '../fund/ShareFundCards';
import { NativeResearchPackage } from './NativeResearchPackage';

const finances = createResource(async () => {
  const [research, fund] = await Promise.all([coachingFinance.research(), readShareFund()]);
  return { research, fund };
});

/** What a trainer's work has earned, and the share fund that it goes to. */
export const CoachingFinanceScreen = () => (
  <FundPage
    title="Исследования"
    back="/(tabs)/more/coaching"
    resource={finances}
    failure="Раздел недоступен."
  >
    {({ research, fund }, reload) => (
      <Fragment key={fund.owner}>
        <NativeResearchPackage owner={fund.owner} data={research} onSaved={reload} />
        <ShareFundCards {...fund} onSaved={reload} />
      </Fragment>
    )}
  </FundPage>
);
