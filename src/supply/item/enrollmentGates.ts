/** What has to hold before a choice can become an enrollment. */
export interface SupplyEnrollmentGateInput {
  dataReady: boolean;
  tierSelected: boolean;
  flavorRequired: boolean;
  flavorAvailable: boolean;
  flavorSelected: boolean;
  paymentSelected: boolean;
  stockConfigured: boolean;
  stockAvailable: boolean;
  deliveryAvailable: boolean;
  pickupPointSelected: boolean;
  tariffLoading: boolean;
  tariffError: boolean;
  participationTotalResolved: boolean;
  programRulesAccepted: boolean;
}

export type SupplyEnrollmentGate = ReturnType<typeof resolveSupplyEnrollmentGates>['missing'][number];
export type SupplyEnrollmentGates = ReturnType<typeof resolveSupplyEnrollmentGates>;

export function resolveSupplyEnrollmentGates(input: SupplyEnrollmentGateInput) {
  const { tierSelected, flavorRequired, flavorAvailable, stockConfigured, tariffLoading, tariffError } =
    input;
  const canDeliver = tierSelected && input.deliveryAvailable;
  const canBePriced = canDeliver && input.pickupPointSelected;
  const conditions = [
    ['item', 'Дождитесь загрузки варианта участия', !input.dataReady],
    ['tier', 'Выберите уровень участия', !tierSelected],
    ['flavor_unavailable', 'Для варианта нет доступного вкуса', flavorRequired && !flavorAvailable],
    ['flavor', 'Выберите вкус', flavorRequired && flavorAvailable && !input.flavorSelected],
    ['payment', 'Выберите способ оплаты', !input.paymentSelected],
    ['stock_configuration', 'Складская позиция ещё не настроена', tierSelected && !stockConfigured],
    [
      'stock_availability',
      'Выбранного варианта сейчас нет в наличии',
      tierSelected && stockConfigured && !input.stockAvailable,
    ],
    ['delivery', 'Доставка для уровня сейчас недоступна', tierSelected && !canDeliver],
    ['pickup_point', 'Выберите пункт выдачи', canDeliver && !canBePriced],
    ['tariff_loading', 'Дождитесь расчёта доставки', canBePriced && tariffLoading],
    ['tariff_error', 'Повторите расчёт доставки', canBePriced && !tariffLoading && tariffError],
    [
      'participation_total',
      'Дождитесь расчёта итоговой суммы',
      canBePriced && !tariffLoading && !tariffError && !input.participationTotalResolved,
    ],
    ['program_rules', 'Подтвердите условия программы', !input.programRulesAccepted],
  ] as const;
  const missing = conditions.flatMap(([id, label, isUnmet]) => (isUnmet ? [{ id, label }] : []));
  return { ready: missing.length === 0, missing, first: missing[0] ?? null };
}

export type SupplyAuthState = 'checking' | 'authenticated' | 'required' | 'unavailable';

export interface SupplyEnrollmentButtonInput extends Pick<
  SupplyEnrollmentGateInput,
  | 'tierSelected'
  | 'stockConfigured'
  | 'stockAvailable'
  | 'deliveryAvailable'
  | 'pickupPointSelected'
  | 'tariffLoading'
  | 'tariffError'
  | 'participationTotalResolved'
> {
  submitting: boolean;
  authState: SupplyAuthState;
  lockedForGuest: boolean;
  /** Without the currency. */
  totalRubText: string;
}

/** Says less than the conditions do: the flavour, the payment and the rules are only asked for by a press. */
export function resolveSupplyEnrollmentButtonLabel(input: SupplyEnrollmentButtonInput): string {
  if (input.submitting) return 'Подготавливаем участие...';
  if (input.authState === 'checking') return 'Проверяем вход...';
  if (input.authState === 'required') return 'Войдите, чтобы продолжить';
  if (input.authState === 'unavailable') return 'Не удалось проверить вход';
  if (input.lockedForGuest) return 'Оплата доступна после полной регистрации';
  if (!input.tierSelected) return 'Подключиться к модулю';
  if (!input.stockConfigured) return 'Вариант ещё не настроен';
  if (!input.stockAvailable) return 'Нет в наличии';
  if (!input.deliveryAvailable) return 'Доставка недоступна для уровня';
  if (!input.pickupPointSelected) return 'Выберите ПВЗ';
  if (input.tariffLoading) return 'Рассчитываем итог...';
  if (input.tariffError) return 'Не удалось рассчитать итог';
  if (!input.participationTotalResolved) return 'Рассчитываем итог...';
  return `Подключиться к модулю • ${input.totalRubText}\u00a0₽`;
}
