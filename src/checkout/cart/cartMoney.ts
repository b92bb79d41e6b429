import { formatGrouped } from '@/lib/numbers';

/** "1 500 ₽", "123,45 ₽". */
export const cartMoney = (amountMinor: number) => `${formatGrouped(amountMinor / 100, 2)}\u00a0₽`;
