import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function ShoppingWeekRoute() {
  return (
    <ComingSoonScreen
      title="Список покупок"
      icon="cart-outline"
      text="Здесь будут продукты на неделю и домашние запасы."
      back="/plan"
    />
  );
}
