/*
 * Compares the plan store's way from disk to subscribers with a bare read and `JSON.parse` of the
 * same text. A round first stores a full-size plan, then times each side with the processor
 * slowed. The user id leads the store to the plan, the key leads the bare read to it.
 */
import { storageKey } from '@/lib/planStore/planStorageKeys';
import { metadataForPlan } from '@/lib/planStore/planSnapshotMetadata';
import { normalizeQuery } from '@/lib/planStore/planStoreQuery';
import type { Measurement } from '../createBench';
import type { SlowPhone } from '../slowPhone';

const SNAPSHOT_PATH = '/v2/plan/snapshot?scope=personal&week_index=0&auto_week=1&planner=v2&view=mobile_plan';

/** Seven days of five meals. */
async function storeFullSizePlan({ app, service }: SlowPhone) {
  const { userId, profile } = service.member('solo');
  if (profile) profile.nutrition_preferences.meals_per_day = 5;
  const { body: plan } = await service.call('solo', `GET ${SNAPSHOT_PATH}`);
  // Index 6 is the seventh day. A smaller plan would make both sides look faster, so the round
  // fails instead.
  if (plan.week_plan[6].meals.length !== 5) throw new Error('The plan is not of full size');

  const scope = normalizeQuery({ userId });
  // Key and metadata come from the app's own functions and one scope, so that the store finds the
  // text and takes it.
  const metadata = metadataForPlan(scope, { plan, source: 'snapshot_endpoint' });
  const key = storageKey(scope);
  await app.store(key, JSON.stringify({ schema_version: 1, plan, metadata }));
  return { userId, key };
}

// Each side runs once in a page of its own, as at a start of the app, with the database already open.

async function timeStore({ app }: SlowPhone, userId: string) {
  await app.close();
  const module = await app.load<typeof import('@/lib/planStore/planStore')>('src/lib/planStore/planStore');
  return module.evaluate(
    async (store, query) => {
      // A first hydration for another user keeps the opening of the database off the clock.
      await store.hydratePlanStore({ userId: 'nobody' });
      // If no subscriber is called, the results stay NaN and can't pass for a time.
      let heardAt = NaN;
      store.subscribePlanStore(query, () => (heardAt = performance.now()));
      // The store's first act on the text is to parse it, so this marks where the disk's share ends.
      let readAt = NaN;
      const parse = JSON.parse;
      // The time is noted before parsing, so parsing counts towards `fromText`. With a start at
      // 100, a parse at 130 and subscribers told at 150, `fromText` is 20 and `fromDisk` 50.
      JSON.parse = (text) => {
        readAt = performance.now();
        return parse(text);
      };
      const start = performance.now();
      const { plan } = await store.hydratePlanStore(query);
      if (!plan) throw new Error('The stored plan was not taken');
      return { fromText: heardAt - readAt, fromDisk: heardAt - start };
    },
    { userId },
  );
}

async function timeBare({ app }: SlowPhone, planKey: string) {
  await app.close();
  const module = await app.load<typeof import('@/platform/keyValueStore')>('src/platform/keyValueStore');
  return module.evaluate(async ({ keyValueStore }, key) => {
    // The same warming up as on the store's side, here with a plain read.
    await keyValueStore.get('nothing');
    const start = performance.now();
    const text = (await keyValueStore.get(key)) ?? '';
    const readAt = performance.now();
    JSON.parse(text);
    const end = performance.now();
    return { parse: end - readAt, readAndParse: end - start };
  }, planKey);
}

/**
 * A value of 30 ms beside 16 ms is 1.88× and meets this; 33 ms would miss it.
 */
const TWICE = { unit: 'ms', target: { ratio: 2 } } as const;

export const measure: Measurement = (bench) =>
  bench.rounds({
    subject: 'none',
    async round(phone) {
      const { userId, key } = await storeFullSizePlan(phone);
      const { fromText, fromDisk } = await phone.slowly(() => timeStore(phone, userId));
      const { parse, readAndParse } = await phone.slowly(() => timeBare(phone, key));
      return [
        {
          name: 'Stored plan: text to subscribers, beside JSON.parse',
          value: fromText,
          beside: parse,
          ...TWICE,
        },
        {
          name: 'The same with the disk read on both sides',
          value: fromDisk,
          beside: readAndParse,
          ...TWICE,
        },
      ];
    },
  });
