import { Fragment } from 'react';
import { NativeBankProfile } from './NativeBankProfile';
import { NativeShareWallet } from './NativeShareWallet';
import type { ShareFund } from './readShareFund';

/** The wallet and the details that returns go to. Make them anew for another owner. */
export const ShareFundCards = ({ owner, share, bank, onSaved }: ShareFund & { onSaved: () => void }) => (
  // «Сохранено.» is said of the last return, and must not stand above the next one.
  <Fragment key={`${share.account.revision} ${bank.revision}`}>
    <NativeShareWallet owner={owner} data={share} bank={bank} onSaved={onSaved} />
    <NativeBankProfile owner={owner} data={bank} onSaved={onSaved} />
  </Fragment>
);
