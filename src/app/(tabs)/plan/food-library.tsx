import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function FoodLibraryRoute() {
  return (
    <ComingSoonScreen
      title="Моя кухня"
      icon="chef-hat"
      text="Здесь будут ваши продукты и рецепты."
      back="/plan"
    />
  );
}
