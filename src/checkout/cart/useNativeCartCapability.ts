import { useEffect, useState } from 'react';
import { createNewestRun } from '@/lib/newestRun';
import { ownIdentity } from '@/lib/session/authSession';
import { nativeCartCommand } from './nativeCartCommand';
import { type NativeCartContext, readCartContext } from './nativeCartRecords';
import { pendingOrderOf } from './pendingOrders';

interface FoundCart {
  /** Null where the enrollment is paid for directly. */
  context: NativeCartContext | null;
  /**
   * Nobody can tell, or the cart has closed over an order from this phone, which may just have been paid. It is then
   * paid for directly too: the service refuses a second payment.
   */
  isInDoubt: boolean;
}

async function hasBegunOrder(enrollmentId: string): Promise<boolean> {
  const userId = await ownIdentity();
  return (await pendingOrderOf(userId, enrollmentId).read()) !== null;
}

export async function findCart(enrollmentId: string, signal?: AbortSignal): Promise<FoundCart> {
  const operation = { action: 'context', enrollment_id: enrollmentId } as const;
  const reply = await nativeCartCommand(operation, undefined, { signal }).catch(() => null);
  const context = reply && readCartContext(reply);
  if (context?.available) return { context, isInDoubt: false };
  return { context: null, isInDoubt: !reply || (await hasBegunOrder(enrollmentId).catch(() => true)) };
}

const UNASKED = { asked: '', context: null, isInDoubt: false };

/** Whether the cart takes the screen over. `checking` from the first frame on, so that nobody pays past it. */
export function useNativeCartCapability(enrollmentId: string, enabled: boolean) {
  const asked = enabled ? enrollmentId : '';
  const [answer, setAnswer] = useState<FoundCart & { asked: string }>(UNASKED);

  useEffect(() => {
    if (!asked) return;
    const runs = createNewestRun();
    const run = runs.begin();
    void findCart(asked, run.signal).then((found) => run.isCurrent() && setAnswer({ asked, ...found }));
    return () => {
      runs.cancel();
      setAnswer(UNASKED);
    };
  }, [asked]);

  const { context, isInDoubt } = answer.asked === asked ? answer : UNASKED;
  return { context, isInDoubt, checking: answer.asked !== asked };
}
