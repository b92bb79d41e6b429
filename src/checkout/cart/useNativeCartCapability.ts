import { useEffect, useState } from 'react';
import { createNewestRun } from '@/lib/newestRun';
import { nativeCartCommand } from './nativeCartCommand';
import { type NativeCartContext, readCartContext } from './nativeCartRecords';

/** Null where the enrollment is paid for directly, and when nobody can tell: the service refuses a second payment. */
export async function findCart(
  enrollmentId: string,
  signal?: AbortSignal,
): Promise<NativeCartContext | null> {
  const operation = { action: 'context', enrollment_id: enrollmentId } as const;
  const reply = await nativeCartCommand(operation, undefined, { signal }).catch(() => null);
  const context = reply && readCartContext(reply);
  return context?.available ? context : null;
}

/** Whether the cart takes the screen over. `checking` from the first frame on, so that nobody pays past it. */
export function useNativeCartCapability(enrollmentId: string, enabled: boolean) {
  const asked = enabled ? enrollmentId : '';
  const [answer, setAnswer] = useState({ asked: '', context: null as NativeCartContext | null });

  useEffect(() => {
    if (!asked) return;
    const runs = createNewestRun();
    const run = runs.begin();
    void findCart(asked, run.signal).then((context) => run.isCurrent() && setAnswer({ asked, context }));
    return () => {
      runs.cancel();
      setAnswer({ asked: '', context: null });
    };
  }, [asked]);

  const isAnswered = answer.asked === asked;
  return { context: asked && isAnswered ? answer.context : null, checking: !isAnswered };
}
