/*
 * Checks which card `offerCardOf` picks for given facts, and the words and button state on it.
 * Each case starts from one neutral set of facts and lays partial changes over it, with small
 * builders for hints and contracts. The first table covers precedence between the cards, the
 * second the stock card's variants, and the single tests the longer texts.
 */
import type { JsonRecord } from '@/lib/read';
import { offerCardOf, type OfferCardFacts } from './offerCard';
import { contractOf, PORTIONS, STOCK } from './offers.fixture';

const TODAY = '2026-03-11';
const TOMORROW = '2026-03-12';
const LOCKED = 'keep_procurement_locked_adjust_only_from_purchased';

type Facts = Partial<OfferCardFacts>;

/**
 * The neutral facts offer nothing: today, personal mode, no contract, no hint, outbox already
 * read. Later changes win over earlier ones, and the base is built anew in each call because
 * `Object.assign` writes into it.
 */
const cardOf = (...changes: Facts[]) =>
  offerCardOf(
    Object.assign(
      {
        ymd: TODAY,
        familyMode: false,
        rebalanceContract: null,
        remainingDayHint: null,
        confirmedSlots: new Set<string>(),
        rebalanceApplied: false,
        inventoryApplied: false,
        rebalanceApplying: false,
        inventoryApplying: false,
        outboxReconciled: true,
        recountCardShown: false,
        otherOpenMeals: ['Полдник', 'Ужин'],
        mealTitle: 'Обед',
        activeItems: [],
        saving: false,
      },
      ...changes,
    ),
  );

/**
 * Sets the whole hint, so two hints in one case do not merge: the later replaces the earlier. The
 * server's today is fixed to the neutral `ymd`, which keeps today's offers open by default.
 */
const hinting = (fields: JsonRecord): Facts => ({ remainingDayHint: { server_today_ymd: TODAY, ...fields } });
/**
 * Two contracts, lunch and dinner, alike but for their titles. `fields` is spread last and can
 * replace the contracts; `target` goes into both of them.
 */
const stock = (fields: JsonRecord = {}, target: JsonRecord = {}) =>
  hinting({
    inventory_rebuild_contracts: ['Обед', 'Ужин'].map((title) => contractOf(STOCK, title, {}, target)),
    ...fields,
  });

const PORTIONS_OFFER = { rebalanceContract: contractOf(PORTIONS, 'Ужин') };
/**
 * Needs `ymd: TOMORROW` beside it, because the neutral facts stand on today and the offer opens
 * only on its target date.
 */
const NEXT_DAY = {
  inventory_rebuild_day_scope: 'next_day_after_close',
  next_day_unlocked: true,
  target_ymd: TOMORROW,
};
const RECOMMENDED = { recommended_strategy: 'rebuild_remaining_meal' };
const FAMILY = { familyMode: true };
const EDITED = { recountCardShown: true };
/**
 * Built to catch shortcuts: protein has a gap but is not among the missed keys, so it must stay
 * out of the text, and fat is listed before kcal although the sentence names energy first.
 */
const AUDIT = {
  status: 'partial_macro_balance',
  outside_corridor_keys: ['fat', 'kcal'],
  gap_after: { kcal: -120.04, protein: 30, fat: 12.25 },
};

// An expected `undefined` means that no card is shown. In the case of locked purchases
// `inventoryApplied` is needed: the locked action alone announces a stock card, which would win
// over the portions. The dinner case works because the contract titled "Ужин" belongs to the slot
// `dinner`.
test.each<[string, Facts[], string | undefined]>([
  ['the stock wins over other portions', [PORTIONS_OFFER, stock()], 'inventory'],
  ['but waits for the outbox', [PORTIONS_OFFER, stock(), { outboxReconciled: false }], 'rebalance'],
  ['and is not shown on another day', [stock(), { ymd: TOMORROW }], undefined],
  ['tomorrow’s is shown on that day alone', [stock(NEXT_DAY)], undefined],
  [
    'and only when it is unlocked',
    [stock({ ...NEXT_DAY, next_day_unlocked: false }), { ymd: TOMORROW }],
    undefined,
  ],
  [
    'locked purchases change the portions’ wording',
    [PORTIONS_OFFER, hinting({ action: LOCKED }), { inventoryApplied: true }],
    'rebalance_purchased',
  ],
  ['portions win over advice', [PORTIONS_OFFER, hinting({ ...RECOMMENDED, hint: {} })], 'rebalance'],
  [
    'portions of an eaten meal are not offered',
    [PORTIONS_OFFER, { confirmedSlots: new Set(['dinner']) }],
    undefined,
  ],
  ['advice wins over the reminder', [hinting({ ...RECOMMENDED, hint: {} }), EDITED], 'rebuild'],
  ['but needs its texts', [hinting(RECOMMENDED), EDITED], 'recount'],
])('%s', (_, facts, kind) => {
  // A null card reads as `undefined` here, which is what the table expects for no card.
  expect(cardOf(...facts)?.kind).toBe(kind);
});

// The columns are facts, title, button label, whether the button is enabled, and footer. With
// dinner confirmed the card stays but its button is disabled, and the footer's "Остаток дня:" is
// rewritten. With `inventoryApplying` the offer itself is ready, yet the button shows the busy
// label and is disabled. The locked action in family mode brings no contracts, so the card only
// warns.
test.each<[Facts[], string, string, boolean, string]>([
  [
    [stock({ meal_titles: ['Обед', 'Ужин'] })],
    'Сегодня можно пересобрать из купленного',
    'Применить пересборку: обед, ужин',
    true,
    'Пересобрать сегодня: Обед, Ужин. Ничего не меняю без кнопки.',
  ],
  [
    [
      stock({ hint: { title: 'Своё', footer: 'Остаток дня: Обед.' } }),
      { confirmedSlots: new Set(['dinner']) },
    ],
    'Своё',
    'Нет безопасной пересборки',
    false,
    'Пересобрать сегодня: Обед.',
  ],
  [
    [stock(NEXT_DAY), { ymd: TOMORROW, inventoryApplying: true }],
    'Завтра можно пересобрать из остатков',
    'Собираю завтра',
    false,
    'Ничего не меняю без кнопки.',
  ],
  [
    [stock(), FAMILY],
    'Семейный рацион: можно пересобрать',
    'Пересобрать для семьи: обед, ужин',
    true,
    'Пересобрать сегодня: Обед, Ужин. Ничего не меняю без кнопки.',
  ],
  [
    [stock({}, { target_user_id: 'usr_me' }), FAMILY],
    'Можно подстроить остаток дня',
    'Подстроить оставшиеся приёмы',
    true,
    'Подстроить: Обед, Ужин. Ничего не меняю без кнопки.',
  ],
  [
    [stock(NEXT_DAY, { target_user_id: 'usr_me' }), FAMILY, { ymd: TOMORROW }],
    'Завтрашний семейный рацион',
    'Собрать на завтра: обед, ужин',
    true,
    'Пересобрать завтра: Обед, Ужин. Ничего не меняю без кнопки.',
  ],
  [
    [hinting({ action: LOCKED }), FAMILY],
    'Семейный рацион: только предупреждение',
    'Нет безопасной пересборки',
    false,
    'Показываю сигнал в AI-планере, но ничего не применяю автоматически.',
  ],
  [
    [
      hinting({
        ...NEXT_DAY,
        inventory_rebuild_day: true,
        inventory_rebuild_reason_codes: ['no_unpurchased_remaining_meal_items'],
      }),
      FAMILY,
      { ymd: TOMORROW },
    ],
    'Завтрашний рацион из остатков',
    'Замены не нужны',
    false,
    'Завтрашний рацион уже помещается в доступные остатки.',
  ],
])('stock card %#', (facts, title, label, isEnabled, footer) => {
  // Compares just the named fields; the card's text is covered by the tests below.
  expect(cardOf(...facts)).toMatchObject({ title, footer, button: { label, isEnabled } });
});

test('the stock card names once each food that stays, and what the day will still miss', () => {
  // Rice appears twice to prove that names are not repeated, and whey has only an id to prove that
  // the id stands in for a missing name.
  const warnings = [
    { reason_code: 'no_safe_purchased_candidate', food_name: 'Рис' },
    { reason_code: 'target_program_product_replacement_forbidden', food_id: 'whey' },
    { reason_code: 'no_safe_purchased_candidate', food_name: 'Рис' },
    { reason_code: 'no_safe_purchased_candidate', food_name: 'Треска' },
  ];
  const facts = stock({
    hint: { body: 'Текст.' },
    inventory_rebuild_warnings: warnings,
    inventory_rebuild_macro_audit: AUDIT,
  });
  // Fixes the order: the hint's body, foods of the target programme, foods without a replacement,
  // then the gaps. The amounts are rounded: 120.04 to 120 and 12.25 to 12,3.
  expect(cardOf(facts)?.text).toBe(
    'Текст. Продукты целевой программы не заменяю: whey. Они останутся без изменений. ' +
      'Без безопасной замены останутся: Рис, Треска. После пересборки останется: энергия: добрать 120 ккал, ' +
      'жиры: выше цели на 12,3 г. Применятся только безопасные изменения.',
  );
});

test('the portions card says what the day will still miss, also for a meal without a name', () => {
  const card = cardOf({ rebalanceContract: contractOf(PORTIONS, '', { macro_audit: AUDIT }) });
  expect(card?.button.label).toBe('Подстроить оставшийся приём');
  expect(card?.text).toMatch(
    /теми же\. После подстройки останется: добрать энергию на 120 ккал, выше цели жиры на 12,3 г\.$/,
  );
});

test('the reminder names the other open meals, and a meal without food cannot be confirmed', () => {
  // Nothing is being saved here; the empty `activeItems` of the neutral facts is what disables the
  // button.
  expect(cardOf(EDITED)).toMatchObject({
    text: 'Ты изменил обед. После фиксации можно подстроить ещё не съеденные: Полдник, Ужин.',
    button: { label: 'Подтвердить обед', isEnabled: false },
  });
});
